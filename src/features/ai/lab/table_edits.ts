/** The lab's data table, and the changes that can be made to it. Each gives a new table. */
import {
  type Cell,
  cell_number,
  empty_row,
  fill_up,
  is_valid_row,
  MIN_ROWS,
  type TableData,
} from '../lab_models/model_record.ts';
import { get_data_boundary } from '../network/scaling.ts';
import type { Sample } from '../network/trainer.ts';

export type Table = { features: string[]; classifications: string[]; data: TableData };

export type CellPlace = { class_index: number; row: number; feature: number };

const in_every_row = ({ data }: Table, change: (row: Cell[]) => Cell[]) => data.map((rows) => rows.map(change));

const in_class = (table: Table, class_index: number, change: (rows: Cell[][]) => Cell[][]): Table => ({
  ...table,
  data: table.data.map((rows, index) => (index === class_index ? change(rows) : rows)),
});

export const add_classification = (table: Table, name: string): Table => ({
  ...table,
  classifications: [...table.classifications, name],
  data: [...table.data, fill_up([], table.features.length)],
});

export const del_classification = (table: Table, index: number): Table => ({
  ...table,
  classifications: table.classifications.toSpliced(index, 1),
  data: table.data.toSpliced(index, 1),
});

export const add_feature = (table: Table, name: string): Table => ({
  ...table,
  features: [...table.features, name],
  data: in_every_row(table, (row) => [...row, '']),
});

export const del_feature = (table: Table, index: number): Table => ({
  ...table,
  features: table.features.toSpliced(index, 1),
  data: in_every_row(table, (row) => row.toSpliced(index, 1)),
});

/** Swaps a column with the one to its right. */
export function swap_feature(table: Table, left: number): Table {
  const swap = <T>(items: T[]) => items.toSpliced(left, 2, ...items.slice(left, left + 2).reverse());
  return { ...table, features: swap(table.features), data: in_every_row(table, swap) };
}

export const add_row = (table: Table, class_index: number) =>
  in_class(table, class_index, (rows) => [...rows, empty_row(table.features.length)]);

export const del_row = (table: Table, class_index: number, row: number) =>
  in_class(table, class_index, (rows) => rows.toSpliced(row, 1));

export const set_cell = (table: Table, { class_index, row, feature }: CellPlace, cell: Cell) =>
  in_class(table, class_index, (rows) =>
    rows.map((cells, index) => (index === row ? cells.with(feature, cell) : cells)),
  );

/** The first class with too few filled rows for a training, or -1. */
export const class_lacking_data = (data: TableData) =>
  data.findIndex((rows) => rows.filter(is_valid_row).length < MIN_ROWS);

/** The filled rows, class by class. */
export const samples_of = (data: TableData): Sample[] =>
  data.flatMap((rows, class_index) =>
    rows.filter(is_valid_row).map((row) => ({ input: row.map(cell_number), class_index })),
  );

/** The bounds by which a network that learns the table scales its inputs. */
export const bounds_of = ({ data, features }: Table) =>
  get_data_boundary(
    samples_of(data).map(({ input }) => input),
    features.length,
  );
