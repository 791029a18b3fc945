import { expect, test } from 'vitest';
import { next_scale } from './zoom_steps.ts';

test.each([
  [0.9, 1, 1.125],
  [0.9, -1, 0.675],
  [1, 1, 1.125],
  [1, -1, 0.9],
  [1.575, 1, 1.8],
  [1.8, 1, 1.8],
  [0.45, -1, 0.45],
] as const)('from scale %s a step of %s goes to %s', (scale, direction, next) => {
  expect(next_scale(scale, direction)).toBeCloseTo(next);
});
