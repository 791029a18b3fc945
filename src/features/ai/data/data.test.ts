import { utils, write } from '@e965/xlsx';
import { expect, test } from 'vitest';
import { point_sets } from './point_sets.ts';
import { read_sheet } from './read_sheet.ts';
import { sheet_to_arr } from './sheet.ts';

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

function workbook(bookType: 'xlsx' | 'xls') {
  const sheet = utils.sheet_add_aoa({}, [['4kg', '猫'], [2.5]], { origin: 'B2' });
  return write(utils.book_new(sheet), { type: 'array', bookType }) as ArrayBuffer;
}

const GBK_CAT = new Uint8Array([0xc3, 0xa8]);

test.each<[string, BlobPart[], number | string]>([
  ['a.xlsx', [workbook('xlsx')], 2.5],
  ['a.xls', [workbook('xls')], 2.5],
  ['utf-8.csv', ['\uFEFF4kg,猫\r\n2.5,\r\n'], '2.5'],
  ['semicolons.csv', ['4kg;猫\r\n2,5;\r\n1,5;'], '2.5'],
  ['gbk.csv', ['4kg,', GBK_CAT, '\n2.5,\n', 'x,', new Uint8Array([0xb9, 0xb7])], '2.5'],
])('%s is read without its empty rows and columns', async (name, parts, number) => {
  const rows = sheet_to_arr(await read_sheet(new File(parts, name)));
  expect(rows.slice(0, 2)).toEqual([
    ['4kg', '猫'],
    [number, ''],
  ]);
});

test.each<[string, BlobPart]>([
  ['cut off.xlsx', workbook('xlsx').slice(0, 900)],
  ['text.xlsx', 'Dear reader'],
  ['binary.xls', new Uint8Array([7, 1, 2, 3, 200, 0, 0, 5])],
])('%s is refused', (name, content) => expect(read_sheet(new File([content], name))).rejects.toThrow());
