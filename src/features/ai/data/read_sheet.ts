import { read, type WorkBook } from '@e965/xlsx';
import { unzipSync, zipSync } from 'fflate';
import { cells_of, MAX_COLUMNS, MAX_ROWS, type Sheet, TableTooLarge } from './sheet.ts';

/** Spreadsheet programs write CSV as UTF-8, as UTF-16 with its mark, or in the system's own encoding. */
function decode_csv(bytes: ArrayBuffer, system_encoding: string) {
  const [first, second] = new Uint8Array(bytes);
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder(system_encoding).decode(bytes);
  }
}

/** For cells that no commas separate, as where the comma is the decimal sign: "2,5 %" is "2.5 %". */
const with_decimal_points = (csv: string) =>
  csv.replace(/(?<=^|[;\t])([-+]?\d*),(\d+)(?= ?[^\s\d,;]*([;\t]|\r?$))/gm, '$1.$2');

/** The one that most lines have outside of quotes and numbers, and of equal ones the most frequent. */
function separator_of(csv: string) {
  const beginning = with_decimal_points(csv.slice(0, 2 ** 16)).replace(/"[^"]*"/g, '');
  const lines = beginning.split('\n');
  const lines_with = (sign: string) => lines.filter((line) => line.includes(sign)).length;
  const count = (sign: string) => beginning.split(sign).length;
  const [best] = [',', ';', '\t', '|'].sort((a, b) => lines_with(b) - lines_with(a) || count(b) - count(a));
  return best;
}

/** One more than may be, to see that there are more. */
const sheetRows = MAX_ROWS + 1;

function read_csv(text: string) {
  const separator = separator_of(text);
  const csv = separator === ';' ? with_decimal_points(text) : text;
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
