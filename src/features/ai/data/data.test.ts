import { utils, write } from '@e965/xlsx';
import { unzipSync, zipSync } from 'fflate';
import { expect, test } from 'vitest';
import { keep_number_signs, number_in_text, typed_number } from './number_text.ts';
import { point_sets } from './point_sets.ts';
import { read_sheet } from './read_sheet.ts';
import { sheet_to_arr, TableTooLarge } from './sheet.ts';

test.each([
  ['up_down', [20, 20], [5.15, 45.05], [2.55, 23.05]],
  ['left_right', [21, 19], [5.15, 45.05], [2.55, 23.05]],
  ['round', [50, 66], [10, 36.95], [1.5, 23.15]],
  ['spiral', [59, 65], [4.65, 41.2], [0.45, 23.8]],
] as const)('the %s points have their counts and fill their box', (name, counts, ...ranges) => {
  const samples = point_sets[name];
  const values = (feature: number) => samples.map(({ input }) => input[feature] ?? Number.NaN);
  expect([0, 1].map((one) => samples.filter(({ class_index }) => class_index === one).length)).toEqual(counts);
  expect([0, 1].map((feature) => [Math.min(...values(feature)), Math.max(...values(feature))])).toEqual(ranges);
});

test.each([
  ['4kg', 4],
  ['-3,5 °C', -3.5],
  ['1,234', 1234],
  ['0,123', 0.123],
  ['1 234 567', 1234567],
  ['1\u202f234 km²', 1234],
  ['10²', 10],
  ['1.234,5', 1234.5],
  ['1,234.5', 1234.5],
  ['1.234', 1.234],
  ['1e5', 100_000],
  ['2016-05-23', Number.NaN],
  ['about 5', Number.NaN],
])('"%s" counts as %d', (text, number) => expect(number_in_text(text)).toBe(number));

test.each([
  ['a1b-2.5', '1-2.5', undefined],
  ['３。5', '3.5', 3.5],
  ['-3,5', '-3,5', -3.5],
  ['3,', '3,', undefined],
  ['1,234', '1,234', 1234],
  ['1e5', '1e5', 100_000],
  ['2 metres', '2', 2],
])('typed where a number is wanted, "%s" reads "%s" and counts as %s', (typed, kept, number) => {
  expect([keep_number_signs(typed), typed_number(kept)]).toEqual([kept, number]);
});

test.each([
  ['2,900', 2900],
  ['2 metres', 2],
])('"%s" counts as %d when it is typed key by key', (keys, number) => {
  const typed = [...keys].reduce((text, key) => keep_number_signs(text + key), '');
  expect(typed_number(typed)).toBe(number);
});

/** With a formula's error, a date and a truth value in its last row. */
function workbook(bookType: 'xlsx' | 'xls') {
  const day = { t: 'd', v: new Date(Date.UTC(2016, 4, 23)), z: 'm/d/yy' };
  const rows = [['4kg', '猫'], [2.5], [{ t: 'e', v: 42 }, day], [true, 'x']];
  const sheet = utils.sheet_add_aoa({}, rows, { origin: 'B2', UTC: true });
  return write(utils.book_new(sheet), { type: 'array', bookType }) as ArrayBuffer;
}

function workbook_with(name: string, content: Uint8Array) {
  const file = zipSync({ [name]: content, ...unzipSync(new Uint8Array(workbook('xlsx'))) });
  return { file, start: 30 + name.length };
}

function workbook_with_damaged_image() {
  const { file, start } = workbook_with('xl/media/image.png', new Uint8Array(1000));
  return file.fill(255, start, start + 9);
}

const GBK = { cat: new Uint8Array([0xc3, 0xa8]), dog: new Uint8Array([0xb9, 0xb7]) };

const shown = [
  ['4kg', '猫'],
  [2.5, ''],
  ['', '2016-05-23'],
  ['TRUE', 'x'],
];

test.each<[string, BlobPart[], (string | number)[][]]>([
  ['a.xlsx', [workbook('xlsx')], shown],
  ['a.xls', [workbook('xls')], shown],
  ['damaged image.xlsx', [workbook_with_damaged_image()], shown],
  [
    'utf-8.csv',
    ['\uFEFF4kg,猫\r\n\r\n2.5,\r\n'],
    [
      ['4kg', '猫'],
      ['2.5', ''],
    ],
  ],
  [
    'semicolons.csv',
    ['4kg;猫\r\n2,5;\r\n1,500 %;b, c'],
    [
      ['4kg', '猫'],
      ['2.5', ''],
      ['1.500 %', 'b, c'],
    ],
  ],
  [
    'lines of two lengths.csv',
    ['kg;kind;remark\n1,5;cat;late\n2,5;dog\n3,5;cat'],
    [
      ['kg', 'kind', 'remark'],
      ['1.5', 'cat', 'late'],
      ['2.5', 'dog', ''],
      ['3.5', 'cat', ''],
    ],
  ],
  [
    'a semicolon in each line.csv',
    ['sepal,petal,kind;\n5.1,1.4,setosa;'],
    [
      ['sepal', 'petal', 'kind;'],
      ['5.1', '1.4', 'setosa;'],
    ],
  ],
  [
    'a comma in each line.csv',
    ['Name, Vorname;Alter;Gruppe\nMeier, Anna;12;rot'],
    [
      ['Name, Vorname', 'Alter', 'Gruppe'],
      ['Meier, Anna', '12', 'rot'],
    ],
  ],
  [
    'utf-16.csv',
    [new Uint8Array([0xff, 0xfe]), new Uint16Array([...'2,5\t猫'].map((sign) => sign.charCodeAt(0)))],
    [['2,5', '猫']],
  ],
  [
    'title.csv',
    ['Weights\n2,5;3,5\n1,5;2'],
    [
      ['Weights', ''],
      ['2.5', '3.5'],
      ['1.5', '2'],
    ],
  ],
  [
    'heading with a semicolon.csv',
    ['wet; dry,x\n3,5\n4,6'],
    [
      ['wet; dry', 'x'],
      ['3', '5'],
      ['4', '6'],
    ],
  ],
  [
    'gbk.csv',
    ['4kg,', GBK.cat, '\nx,', GBK.dog],
    [
      ['4kg', '猫'],
      ['x', '狗'],
    ],
  ],
  [
    'html.csv',
    ['<5,"a\nb"\n"1,234",c'],
    [
      ['<5', 'a\nb'],
      ['1,234', 'c'],
    ],
  ],
])('%s is read as it is shown, without its empty rows and columns', async (name, parts, rows) =>
  expect(sheet_to_arr(await read_sheet(new File(parts, name), 'gb18030'))).toEqual(rows),
);

test.each<[string, BlobPart, new () => Error]>([
  ['cut off.xlsx', workbook('xlsx').slice(0, 900), Error],
  ['text.xlsx', 'Dear reader', Error],
  ['binary.xls', new Uint8Array([7, 1, 2, 3, 200, 0, 0, 5]), Error],
  ['unpacks to 200 MB.xlsx', workbook_with('xl/worksheets/sheet2.xml', new Uint8Array(2e8)).file, TableTooLarge],
  ['long.csv', '1,2\n'.repeat(50_001), TableTooLarge],
])('%s is refused', (name, content, error) =>
  expect(read_sheet(new File([content], name), 'gb18030')).rejects.toBeInstanceOf(error),
);
