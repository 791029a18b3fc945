/*
 * Checks where move_beside() puts a script of two blocks when another one begins at [100, 100].
 * The cases cover a free place, a move down and a move right, with 40 guessed for each block's
 * height and 280 for a script's width.
 */
import { expect, test } from 'vitest';
import type { BlockDataJson } from '#plyk';
import { move_beside } from './move_beside.ts';

/** One script of so many steps. */
const script = (name: string, steps: number, location: [number, number]): BlockDataJson => {
  const ids = Array.from({ length: steps }, (_, index) => `${name}${index}`);
  return {
    blocks: Object.fromEntries(ids.map((id) => [id, { id, location }])),
    connections: Object.fromEntries(ids.slice(1).map((id, index) => [ids[index], { [id]: { type: 'next' } }])),
    comments: {},
  } as unknown as BlockDataJson;
};

// Three steps end at 220, so going down takes 130 against 280 to the right. Thirty end at 1300, so
// right is nearer.
test.each([
  ['beside a script', 5, [400, 100], [400, 100]],
  ['on a short script goes below it', 3, [110, 90], [110, 220]],
  ['on a long script goes to its right', 30, [110, 300], [390, 300]],
] as const)('a script that would lie %s', (_where, steps, [x, y], place) => {
  const moved = move_beside(script('added', 2, [x, y]), script('present', steps, [100, 100]));
  expect(moved.blocks.added0?.location).toEqual(place);
});
