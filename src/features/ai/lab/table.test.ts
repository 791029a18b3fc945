import { expect, test } from 'vitest';
import { merge_added_rows } from '../lab_models/model_record.ts';
import { default_numbered_name, sanitize_lab_name } from './names.ts';
import { samples_of } from './table_edits.ts';
import { import_table } from './table_import.ts';

test.each([
  ['   ', 'old', 'please_enter_name'],
  ['#?', 'old', 'illegal_name'],
  ['a,b', 'ab', 'illegal_charaters_are_deleted'],
  ['a', 'a(2)', undefined],
  [' old ', 'old', undefined],
])('the typed name "%s" is kept as "%s"', (typed, name, id) => {
  const checked = sanitize_lab_name(typed, 'old', ['old', 'a', 'a(1)']);
  expect([checked.name, checked.notice?.id]).toEqual([name, id]);
});

test('a new name takes the first free number', () => {
  expect(default_numbered_name('Feature', ['Feature1', 'Feature3b', 'size'])).toBe('Feature2');
});

test('an import groups rows by class, drops what is no number and pads small classes', () => {
  const rows = [
    ['weight', 'kind', 'age'],
    ['4kg', 'constructor', 1],
    ['abc', ' constructor ', 2],
    [5, 10, 3],
    [6, '', 4],
    [7, 'a,b\nc', 5],
    [8, 2, 6],
  ];
  const features = [
    { name: 'age', column: 2 },
    { name: 'weight', column: 0 },
  ];
  const { table, has_dropped_data } = import_table(rows, { features, class_column: 1 });
  expect([table.classifications, has_dropped_data]).toEqual([['2', '10', 'constructor', 'a b c'], true]);
  expect(table.data[2]).toEqual([[1, '4kg'], ...Array(4).fill(['', ''])]);
  expect(samples_of(table.data)[2]).toEqual({ input: [1, 4], class_index: 2 });
});

test('rows that blocks have added go after the last row in use', () => {
  const rows = [[1], [2], [''], [''], ['']];
  const { data, symbol_index } = merge_added_rows([rows, rows], [[[3], [4], [5], [6]]]);
  expect(data).toEqual([[[1], [2], [3], [4], [5], [6]], rows]);
  expect(symbol_index).toEqual([
    [2, 5],
    [-1, -1],
  ]);
});
