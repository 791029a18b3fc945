import { expect, test } from 'vitest';
import { failing_place } from './failing_place.ts';

const frames = (...places: string[]) =>
  places.map((place) => ({ source_entity_id: place.split(' ')[0] ?? '', block_id: place.split(' ')[1] ?? '' }));

test.each([
  ['alone', 0, frames('cat b1'), false, 'cat b1'],
  ['inside a function, at its call', 0, frames('cat b1', 'cat b2'), false, 'cat b1'],
  ['two functions deep, at the inner call', 0, frames('cat b1', 'cat b2', 'dog b3'), false, 'cat b2'],
  ['at a call of no function, at that call', 15, frames('cat b1', 'cat b2'), false, 'cat b2'],
  ['at a parameter of a stack that runs by itself', 1, frames('cat b1', 'cat b2'), true, 'cat b2'],
  ['in a clone, at its actor', 0, frames('_clone_cat_random_3 b1'), false, 'cat b1'],
  ['nowhere', 0, undefined, false, undefined],
])('an error %s is shown', (_, unique_number, error_stack, is_debug, shown) => {
  const place = failing_place({ error: { error: { unique_number } }, error_stack } as never, is_debug);
  expect(place && `${place.error_entity} ${place.block_id}`).toBe(shown);
});
