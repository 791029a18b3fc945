/** A spreadsheet's sheet: cells by their A1 address, beside keys that begin with "!". Projects hold it as it is. */
export type Sheet = Record<string, unknown>;

/** Rows and columns count from 1. */
type PlacedCell = { row: number; column: number; value: unknown };

export function cells_of(sheet: Sheet): PlacedCell[] {
  return Object.entries(sheet).flatMap(([address, cell]) => {
    const [, letters, digits] = /^([A-Z]{1,3})([1-9]\d{0,6})$/.exec(address) ?? [];
    if (!letters || typeof cell !== 'object' || !cell || !('v' in cell)) return [];
    const column = [...letters].reduce((number, letter) => number * 26 + letter.charCodeAt(0) - 64, 0);
    return { row: Number(digits), column, value: cell.v };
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
