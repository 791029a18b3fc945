/*
 * Checks that a sound script comes back as the same object and a conflicting one as a repaired
 * copy; records and connections are built separately, so a case can make them disagree.
 */
import { expect, test } from 'vitest';
import type { BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import { settled_scripts } from './settled_scripts.ts';

/**
 * Without `is_shadow` a record counts as a real block, so one that loses its place is moved, not
 * deleted.
 */
const block = (id: string, parent_id: string | null, x = 0, y = 0) =>
  ({ id, parent_id, location: [x, y] }) as BlockRecord;
const below = (...ids: string[]) => Object.fromEntries(ids.map((id) => [id, { type: 'next' as const }]));
const scripts = (records: BlockRecord[], connections: BlockDataJson['connections']): BlockDataJson => ({
  blocks: Object.fromEntries(records.map((record) => [record.id, record])),
  connections,
  comments: {},
});

test('a sound script stays the very same', () => {
  const sound = scripts([block('a', null, 9), block('b', 'a')], { a: below('b'), b: {} });
  expect(settled_scripts(sound)).toBe(sound);
});

// Here b and c both want the place after a and rank alike, so id order keeps b; c lands beside a,
// at 9 + 40 and 0 + 40.
test.each<[string, BlockDataJson, BlockDataJson]>([
  [
    'two blocks below one',
    scripts([block('a', null, 9), block('b', 'a'), block('c', 'a')], { a: below('b', 'c'), b: {}, c: {} }),
    scripts([block('a', null, 9), block('b', 'a'), block('c', null, 49, 40)], { a: below('b'), b: {}, c: {} }),
  ],
  [
    'a block below one that is gone, whose id is a word of the language',
    scripts([block('keys', 'constructor')], { constructor: below('keys'), keys: {} }),
    scripts([block('keys', null, 40, 40)], { keys: {} }),
  ],
])('%s', (_, stored, settled) => {
  expect(settled_scripts(stored)).toEqual(settled);
});
