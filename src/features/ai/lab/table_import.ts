import { type Cell, fill_up, is_valid_row, without_commas } from '../lab_models/model_record.ts';
import { unique_name } from './names.ts';
import type { Table } from './table_edits.ts';

/** Which columns of a spreadsheet are the features, in their order, and which holds the class. */
export type ColumnChoice = { features: { name: string; column: number }[]; class_column: number };

const is_whole_number = (text: string) => /^(0|[1-9]\d{0,9})$/.test(text);

/** Classes that are whole numbers come first, rising; the others keep the order of their first rows. */
function in_class_order(names: string[]) {
  const numbers = names.filter(is_whole_number).sort((a, b) => Number(a) - Number(b));
  return [...numbers, ...names.filter((name) => !is_whole_number(name))];
}

/** Groups rows by their class. Rows whose features are no numbers are dropped, as a heading is. */
export function import_table(rows: Cell[][], { features, class_column }: ColumnChoice) {
  const classes = new Map<string, Cell[][]>();
  let has_dropped_data = false;
  for (const row of rows) {
    // Nobody sees the blanks beside a name, by which it would differ from the same word in a program.
    const name = String(row[class_column] ?? '').trim();
    if (name === '') continue;
    const values = features.map(({ column }) => row[column] ?? '');
    const own_rows = classes.get(name) ?? [];
    classes.set(name, own_rows);
    if (is_valid_row(values)) own_rows.push(values);
    else has_dropped_data = true;
  }
  const names = in_class_order([...classes.keys()]).filter((name) => classes.get(name)?.length);
  const table: Table = {
    features: features.map(({ name }) => name),
    classifications: names.map(without_commas),
    data: names.map((name) => fill_up(classes.get(name) ?? [], features.length)),
  };
  return { table, has_dropped_data };
}

/** Two names may have differed by a comma only. */
export function with_unique_classes(table: Table): Table {
  const classifications: string[] = [];
  for (const name of table.classifications) classifications.push(unique_name(name, classifications));
  return { ...table, classifications };
}
