import { expect, test } from 'vitest';
import { merge_items } from './merge_items.ts';

test.each([
  ['abc', 'abcx', 'abcy', 'abcyx', 'both add at the end'],
  ['abc', 'abcx', 'yabc', 'yabcx', 'one adds before, one behind'],
  ['abc', 'axbc', 'ac', 'axc', 'one adds where the other removes'],
  ['-----', 'x---x', '-yy--', 'xyy-x', 'they fill different rows'],
  ['--o--', 'o----', '-xo--', 'ox---', 'they change one map'],
  ['abc', 'axc', 'ayc', 'ayxc', 'both write in one row'],
  ['ab', 'bx', 'ay', 'byx', 'both write, and one of them what stood in the next row'],
  ['abcdeb', 'bcdebx', 'acdeby', 'cdebyx', 'each removes an item of a longer list and adds one'],
  ['abc', 'axc', 'axcy', 'axcy', 'both write the same'],
  ['ab', 'abx', 'yabx', 'yabx', 'both write the same, and one before it, too'],
  ['ab', 'yaxb', 'axzb', 'yaxzb', 'both write the same, and each something else'],
  ['ab', 'xb', 'ax', 'xx', 'both write the same in different rows'],
  ['abc', 'bac', 'acb', 'bca', 'both change the order'],
  ['abc', '', 'axc', 'x', 'one removes all, one writes'],
  ['', 'xy', 'ab', 'abxy', 'both fill an empty list'],
  ['a', 'xaz', 'yab', 'yxabz', 'both write around what was there'],
  ['', 'abx', 'aby', 'abyx', 'both bring back a list and go on'],
  ['', 'hbfdcgea', 'abcdefgh', 'abcdefgh', 'both put in the same table, and one sorts it'],
  ['0123456789', 'abcdef6789', 'ghijkl6789', 'ghijklabcdef6789', 'both write most of the rows anew'],
  ['abc', 'abc', 'cba', 'cba', 'only the friend changes something'],
])('%s becomes %s and %s: %s, when %s', (base, mine, theirs, merged) => {
  expect(merge_items([...base], [...mine], [...theirs]).join('')).toBe(merged);
});

test('what one writes stays beside its neighbours when the other has removed a hundred rows and added one', () => {
  const base = Array.from({ length: 900 }, (_, row) => `row ${row}`);
  const merged = merge_items(base, [...base.slice(100), 'x'], base.with(0, 'y').with(500, 'z'));
  expect(merged).toEqual(['y', ...base.slice(100).with(400, 'z'), 'x']);
});

test.each([
  [10, 14],
  [1000, 1600],
  [10_000, 9000],
])('what replaces a list of %d rows is saved as it is shown, with what a friend has written behind it', (old, now) => {
  const numbers = (length: number, step: number) => Array.from({ length }, (_, row) => (row * step) % 997);
  const [base, pasted] = [numbers(old, 389), numbers(now, 571)];
  expect(merge_items(base, pasted, [...base])).toEqual(pasted);
  const sorted = base.toSorted((a, b) => a - b);
  for (const mine of [pasted, sorted]) {
    expect(merge_items(base, mine, (base as unknown[]).with(4, 'x'))).toEqual([...mine, 'x']);
    expect(merge_items(base, (base as unknown[]).with(4, 'x'), mine)).toEqual([...mine, 'x']);
  }
});

const lists_of = (items: string, length: number): string[] =>
  length === 0 ? [''] : ['', ...[...items].flatMap((item) => lists_of(items, length - 1).map((rest) => item + rest))];

const has_doubles = (list: string) => new Set(list).size < list.length;
const is_part = (part: string, whole: string) => new RegExp([...part].join('.*')).test(whole);

/** Rows are added, removed or written over with something new, and nothing can have moved. */
const is_plain = (base: string, now: string) =>
  !has_doubles(now) &&
  (is_part(base, now) ||
    is_part(now, base) ||
    (now.length === base.length && [...now].every((item, row) => item === base[row] || !base.includes(item))));

const written = (base: string, now: string) =>
  [...now].filter((item, row) => (now.length === base.length ? item !== base[row] : !base.includes(item)));

test.each(['', 'a', 'ab', 'abc'])('whatever two make of the list "%s", both find what they have written', (base) => {
  const merge = (mine: string, theirs: string) => merge_items([...base], [...mine], [...theirs]).join('');
  const sorted = (list: string) => [...list].sort().join('');
  const faults: string[] = [];
  const lists = lists_of(`${base}xy`.slice(0, 4), 3);
  for (const mine of lists)
    for (const theirs of lists) {
      const merged = merge(mine, theirs);
      const has_removed = (one: string, other: string) =>
        is_plain(base, other) &&
        [...other].some((item) => base.includes(item) && !one.includes(item) && merged.includes(item));
      const are_plain = is_plain(base, mine) && is_plain(base, theirs);
      const rules = {
        'what was written is gone': [...written(base, mine), ...written(base, theirs)].some(
          (item) => !merged.includes(item),
        ),
        'what was removed is back': has_removed(mine, theirs) || has_removed(theirs, mine),
        'something is doubled':
          mine.length !== theirs.length && ![mine, theirs].some(has_doubles) && has_doubles(merged),
        'the other way round it is another one': sorted(merge(theirs, mine)) !== sorted(merged),
        'it changes when it is merged again': are_plain && sorted(merge(mine, merged)) !== sorted(merged),
      };
      for (const [fault, is_so] of Object.entries(rules))
        if (is_so) faults.push(`${mine} and ${theirs}: ${merged}, ${fault}`);
    }
  expect(faults).toEqual([]);
});
