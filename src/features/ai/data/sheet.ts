/** A spreadsheet's sheet: cells by their A1 address, beside keys that begin with "!". Projects hold it as it is. */
export type Sheet = Record<string, unknown>;

/** The lab stays quick with a table of this size. */
export const MAX_ROWS = 50_000;
export const MAX_COLUMNS = 256;

export class TableTooLarge extends Error {}

/** Rows and columns count from 1. */
type PlacedCell = { row: number; column: number; value: unknown };

/** The value of a formula's error is a code, so the cell is empty. Dates and truth values are as they are shown. */
const value_of = ({ t, v, w }: Record<string, unknown>) => (t === 'e' ? undefined : t === 'd' || t === 'b' ? w : v);

export function cells_of(sheet: Sheet): PlacedCell[] {
  return Object.entries(sheet).flatMap(([address, cell]) => {
    const [, letters, digits] = /^([A-Z]{1,3})([1-9]\d{0,6})$/.exec(address) ?? [];
    const value = letters && typeof cell === 'object' && cell ? value_of({ ...cell }) : undefined;
    if (!letters || value === undefined) return [];
    const column = [...letters].reduce((number, letter) => number * 26 + letter.charCodeAt(0) - 64, 0);
    return { row: Number(digits), column, value };
  });
}

/** The table that a sheet shows, without the rows and columns that are empty. */
export function sheet_to_arr(sheet: Sheet): (string | number)[][] {
  const cells = cells_of(sheet);
  const positions = (key: 'row' | 'column') =>
    new Map([...new Set(cells.map((cell) => cell[key]))].sort((a, b) => a - b).map((used, index) => [used, index]));
  const [rows, columns] = [positions('row'), positions('column')];
  const table = Array.from(rows, () => Array<string | number>(columns.size).fill(''));
  for (const { row, column, value } of cells) {
    table[rows.get(row) ?? 0]?.splice(columns.get(column) ?? 0, 1, typeof value === 'number' ? value : String(value));
  }
  return table;
}
