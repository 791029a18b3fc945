import { get_language } from '#app/i18n/i18n_core.ts';
import { cells_of, type Sheet } from './sheet.ts';

const system_encodings: Record<string, string> = { tw: 'big5', fr: 'windows-1252' };

/** Spreadsheet programs write CSV as UTF-8, or in the system's own encoding. */
function decode_csv(bytes: ArrayBuffer) {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return new TextDecoder(system_encodings[get_language()] ?? 'gb18030').decode(bytes);
  }
}

/** Cells are separated by semicolons where the comma is the decimal sign. */
const with_decimal_points = (csv: string) =>
  /^.*;/.test(csv) ? csv.replace(/(?<=^|;)(-?\d*),(\d+)(?=;|\r?$)/gm, '$1.$2') : csv;

// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const BINARY = /[\0-\x08\x0e-\x1f]/;

/** The first sheet of an .xlsx, .xls or .csv file. Fails for a file that is none. */
export async function read_sheet(file: File): Promise<Sheet> {
  const [{ read }, bytes] = await Promise.all([import('@e965/xlsx'), file.arrayBuffer()]);
  const is_csv = file.type === 'text/csv' || /\.csv$/i.test(file.name);
  // Raw, or a class "1-2" would become a date.
  const book = is_csv
    ? read(with_decimal_points(decode_csv(bytes)), { type: 'string', raw: true })
    : read(bytes, { type: 'array' });
  const sheet: Sheet | undefined = book.Sheets[book.SheetNames[0] ?? ''];
  // The reader takes whatever it does not know for a table in plain text.
  const is_text = !book.Workbook;
  if (!sheet || (is_text && /\.xlsx$/i.test(file.name))) throw new Error(`${file.name} is no spreadsheet.`);
  if (is_text && cells_of(sheet).some(({ value }) => BINARY.test(String(value)))) {
    throw new Error(`${file.name} is no text.`);
  }
  return sheet;
}
