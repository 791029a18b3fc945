/*
 * Checks the edits that settling_ops lists for a script, each a path of keys ending in what is
 * removed (`r`) and inserted (`i`).
 */
import { expect, test } from 'vitest';
import type { BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import { settling_ops } from './settling_ops.ts';

const block = (id: string, parent_id: string | null, x = 0) => ({ id, parent_id, location: [x, 0] }) as BlockRecord;
const below = (...ids: string[]) => Object.fromEntries(ids.map((id) => [id, { type: 'next' as const }]));

// A loose block gives up its parent, gets a new location and leaves its old connection. Where the
// parent is gone, its whole `connections` entry goes, not one child.
test.each<[string, BlockDataJson['connections'], BlockRecord[], unknown[]]>([
  ['a sound script', { a: below('b'), b: {} }, [block('a', null, 9), block('b', 'a')], []],
  [
    'two blocks below one',
    { a: below('b', 'c'), b: {}, c: {} },
    [block('a', null, 9), block('b', 'a'), block('c', 'a')],
    [
      ['blocks', 'c', 'parent_id', { r: 'a', i: null }],
      ['blocks', 'c', 'location', { r: [0, 0], i: [49, 40] }],
      ['connections', 'a', 'c', { r: true }],
    ],
  ],
  [
    'a block below one that is gone, whose id is a word of the language',
    { constructor: below('keys'), keys: {} },
    [block('keys', 'constructor')],
    [
      ['blocks', 'keys', 'parent_id', { r: 'constructor', i: null }],
      ['blocks', 'keys', 'location', { r: [0, 0], i: [40, 40] }],
      ['connections', 'constructor', { r: true }],
    ],
  ],
])('%s', (_, connections, records, ops) => {
  const blocks = Object.fromEntries(records.map((record) => [record.id, record]));
  const found = settling_ops({ blocks, connections, comments: {} });
  // `arrayContaining` allows any order and extra members, and an empty list matches every array,
  // so the length is what proves that a sound script yields no edits.
  expect(found).toHaveLength(ops.length);
  expect(found).toEqual(expect.arrayContaining(ops));
});
