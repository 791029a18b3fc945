import { expect, test } from 'vitest';
import { changes_between } from './changes_between.ts';

test('an id that is a word of the language comes and goes as any other', () => {
  const [empty, full] = [{ connections: {} }, { connections: { constructor: { keys: { type: 'next' } } } }];
  const path = ['theatre', 'actors', 'cat', 'block_data_json'];
  const at = [...path, 'connections', 'constructor'];
  expect(changes_between(empty, full, path)).toEqual([[...at, { i: { keys: { type: 'next' } } }]]);
  expect(changes_between(full, empty, path)).toEqual([[...at, { r: true }]]);
});
