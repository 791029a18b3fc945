import { expect, test } from 'vitest';
import { read_dial, read_slider, to_dial_angle } from './controller_values.ts';

test.each([
  ['straight up', 0, -50, 90],
  ['right', 50, 0, 0],
  ['just below the left side', -50, 1, -165],
  ['just above the left side', -50, -1, 180],
  ['a little off 45', 50, -44, 45],
])('the hand at the dial %s gives %s %s -> %s degrees', (_place, x, y, angle) => {
  expect(read_dial(x, y)).toBe(angle);
});

test.each([
  [540, 180],
  [-190, 170],
  [-180, 180],
  [Number.POSITIVE_INFINITY, 180],
])('%s degrees show as %s', (value, angle) => {
  expect(to_dial_angle(value)).toBe(angle);
});

test.each([
  [5, 400, -20, 5],
  [5, 400, 200, 400],
  [0, 1, 50, 0.4],
  [1, 100, 0, 1],
])('on a slider from %s to %s the place %s px is the number %s', (min_value, max_value, offset, value) => {
  expect(read_slider(offset, { min_value, max_value })).toBe(value);
});
