import { read, type WorkBook } from '@e965/xlsx';
import { unzipSync, zipSync } from 'fflate';
import { cells_of, MAX_COLUMNS, MAX_ROWS, type Sheet, TableTooLarge } from './sheet.ts';

/** Spreadsheet programs write CSV as UTF-8, or in the system's own encoding. */
function decode_csv(bytes: ArrayBuffer, system_encoding: string) {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder(system_encoding).decode(bytes);
  }
}

/** For cells that are separated by semicolons, as they are where the comma is the decimal sign. */
const with_decimal_points = (csv: string) => csv.replace(/(?<=^|;)(-?\d*),(\d+)(?=;|\r?$)/gm, '$1.$2');

/** The most frequent one at the beginning, outside of quotes. */
function separator_of(csv: string) {
  const beginning = csv.slice(0, 1024).replace(/"[^"]*"/g, '');
  const count = (sign: string) => beginning.split(sign).length;
  return [',', '\t', ';', '|'].reduce((best, sign) => (count(sign) > count(best) ? sign : best));
}

/** One more than may be, to see that there are more. */
const sheetRows = MAX_ROWS + 1;

function read_csv(text: string) {
  const pointed = with_decimal_points(text);
  const separator = separator_of(pointed);
  const csv = separator === ';' ? pointed : text;
  // Where no separator is named, the reader would take a table that begins with "<" for HTML.
  const named = csv.startsWith('sep=') ? csv : `sep=${separator}\n${csv}`;
  // Raw, or a class "1-2" would become a date.
  return read(named, { type: 'string', raw: true, sheetRows });
}

/** Bytes of the tables and texts in an .xlsx file: about a million cells. */
const MOST_TEXT = 128 * 2 ** 20;

/** An .xlsx file without its images and the like, which the reader would unpack, too. Any other file as it is. */
function without_media(bytes: Uint8Array) {
  if (new TextDecoder().decode(bytes.subarray(0, 4)) !== 'PK\x03\x04') return bytes;
  let size = 0;
  const texts = unzipSync(bytes, {
    filter({ name, originalSize }) {
      if (!/\.(xml|rels)$/i.test(name)) return false;
      size += originalSize;
      if (size > MOST_TEXT) throw new TableTooLarge();
      return true;
    },
  });
  return zipSync(texts, { level: 0 });
}

const read_workbook = (bytes: ArrayBuffer) =>
  read(without_media(new Uint8Array(bytes)), {
    type: 'array',
    cellDates: true,
    UTC: true,
    dateNF: 'yyyy-mm-dd',
    sheetRows,
  });

// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const BINARY = /[\0-\x08\x0e-\x1f]/;

/** The first sheet of an .xlsx, .xls or .csv file. Fails for a file that is none, and for one that is too large. */
export async function read_sheet(file: File, system_encoding: string): Promise<Sheet> {
  const bytes = await file.arrayBuffer();
  const is_csv = file.type === 'text/csv' || /\.csv$/i.test(file.name);
  const book: WorkBook = is_csv ? read_csv(decode_csv(bytes, system_encoding)) : read_workbook(bytes);
  const sheet: Sheet | undefined = book.Sheets[book.SheetNames[0] ?? ''];
  // The reader takes whatever it does not know for a table in plain text.
  const is_text = !book.Workbook;
  if (!sheet || (is_text && /\.xlsx$/i.test(file.name))) throw new Error(`${file.name} is no spreadsheet.`);
  const cells = cells_of(sheet);
  if (is_text && cells.some(({ value }) => BINARY.test(String(value)))) throw new Error(`${file.name} is no text.`);
  if (cells.some(({ row, column }) => row > MAX_ROWS || column > MAX_COLUMNS)) throw new TableTooLarge();
  return sheet;
}
