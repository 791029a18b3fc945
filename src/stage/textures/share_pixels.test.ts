/*
 * Checks how a limit on pixels is shared out between groups of drawings, and how each drawing's
 * own bounds hold against it.
 */
import { expect, test } from 'vitest';
import { share_pixels } from './share_pixels.ts';

const drawing = (side: number, min_density = 1) => ({
  own_size: { width: side, height: side },
  min_density,
  max_density: 3000 / side,
});

test('costumes of one scene are equally sharp when there is no room for all, and leave nothing to other scenes', () => {
  const [first, second, other] = [drawing(100), drawing(100), drawing(100)];
  const wanted = [new Map([[first, 4] as const, [second, 4] as const]), new Map([[other, 4]])];
  expect([...share_pixels(wanted, 480_000).values()]).toEqual([4, 4, 4]);
  // The first group wants 2 × 16 × 10,000 = 320,000 pixels. With 80,000 its densities shrink by
  // √(1/4) to 2, and the other falls to its least, 1.
  expect([...share_pixels(wanted, 80_000).values()]).toEqual([2, 2, 1]);
});

test('a drawing has no fewer pixels than its least, and no more than a card takes', () => {
  const [small, large, huge] = [drawing(100), drawing(2000, 0.25), drawing(6000, 0.1)];
  const wanted = new Map([[small, 0.1] as const, [large, 0.3], [huge, 1]]);
  expect([...share_pixels([wanted], 10_000_000).values()]).toEqual(
    [1, 0.3, 0.5].map((density) => expect.closeTo(density)),
  );
});
