import { expect, test } from 'vitest';
import { merge_items } from './merge_items.ts';

test.each([
  ['abc', 'abcx', 'abcy', 'abcyx', 'both add at the end'],
  ['abc', 'abcx', 'yabc', 'yabcx', 'one adds before, one behind'],
  ['abc', 'axbc', 'ac', 'axc', 'one adds where the other removes'],
  ['-----', 'x---x', '-yy--', 'xyy-x', 'they fill different rows'],
  ['--o--', 'o----', '-xo--', 'ox---', 'they change one map'],
  ['abc', 'axc', 'ayc', 'ayxc', 'both write in one row'],
  ['abc', 'bcx', 'acy', 'cxy', 'each removes an item and adds one'],
  ['abc', 'axc', 'axcy', 'axcy', 'both write the same'],
  ['ab', 'abx', 'yabx', 'yabx', 'both write the same, and one before it, too'],
  ['ab', 'yaxb', 'axzb', 'yaxzb', 'both write the same, and each something else'],
  ['a', 'ax', 'x', 'xx', 'one adds what the other writes in the row before'],
  ['ab', 'ba', 'aba', 'baa', 'one turns the order round, and the other adds an item again'],
  ['abc', '', 'axc', 'x', 'one removes all, one writes'],
  ['', 'xy', 'ab', 'abxy', 'both fill an empty list'],
  ['a', 'xaz', 'yab', 'xyazb', 'both write around what was there'],
  ['', 'abx', 'aby', 'abyx', 'both bring back a list and go on'],
  ['abc', 'abc', 'cba', 'cba', 'only the friend changes something'],
])('%s becomes %s and %s: %s, when %s', (base, mine, theirs, merged) => {
  expect(merge_items([...base], [...mine], [...theirs]).join('')).toBe(merged);
});
