import { expect, test } from 'vitest';
import { add_item, change_item, paste_lines, read_count, read_items, remove_item, set_count } from './list_edit.ts';

const abc = ['a', 'b', 'c'];
const thousand = Array(1000).fill(0);

test.each([
  [
    'three lines over the second item',
    paste_lines({ items: abc }, 'x\r\ny\rz', 1),
    ['a', 'x', 'y', 'z', 'c'],
    undefined,
  ],
  ['one line', paste_lines({ items: abc }, 'x', 1), undefined, undefined],
  ['lines in an empty list', paste_lines({ items: [] }, 'x\n1\t2\r\n'), ['x', '1  2'], undefined],
  ['a new item after the chosen one', add_item({ items: abc, selected: 0 }), ['a', '', 'b', 'c'], 1],
  ['a new item at the end', add_item({ items: abc }), ['a', 'b', 'c', ''], 3],
  ['item 1001', add_item({ items: thousand }), undefined, undefined],
  ['the chosen last item removed', remove_item({ items: abc, selected: 2 }, 2), ['a', 'b'], 1],
  ['an item above the chosen one removed', remove_item({ items: abc, selected: 2 }, 0), ['b', 'c'], 1],
  ['a changed item', change_item({ items: abc, selected: 1 }, 1, 'q'), ['a', 'q', 'c'], 1],
])('%s', (_, list, items, selected) => {
  expect(list?.items).toEqual(items);
  expect(list?.selected).toBe(selected);
});

test.each([
  ['1500', 3, 1000],
  ['5000x', 5000, 5000],
  ['-3', 3, 0],
  ['12x', 3, 12],
  ['x', 3, undefined],
])('the typed count %j of a list of %d is read as %j', (typed, present, count) => {
  expect(read_count(typed, present)).toBe(count);
});

test('a count cuts the list at its end or fills it up', () => {
  expect([set_count(abc, 1), set_count(abc, 4)]).toEqual([['a'], ['a', 'b', 'c', '']]);
});

test('typed items are saved as numbers where they look like it', () => {
  const codes = ['0612345678', '0042', '008e10', '00e100', '123456789012345678'];
  const saved = read_items(['5', '12', '05', '-0.5', '0x1F', ' ', 'abc', '1e999', 7, ...codes], [7, '5']);
  expect(saved).toEqual(['5', 12, 5, -0.5, '0x1F', ' ', 'abc', '1e999', 7, ...codes]);
});
