import { expect, test } from 'vitest';
import { share_pixels } from './share_pixels.ts';

const drawing = (side: number) => ({ own_size: { width: side, height: side }, max_density: 3000 / side });

test('costumes of one scene are equally sharp when there is no room for all, and leave nothing to other scenes', () => {
  const [first, second, other] = [drawing(100), drawing(100), drawing(100)];
  const wanted = [new Map([[first, 4] as const, [second, 4] as const]), new Map([[other, 4]])];
  expect([...share_pixels(wanted, 480_000).values()]).toEqual([4, 4, 4]);
  expect([...share_pixels(wanted, 80_000).values()]).toEqual([2, 2, 1]);
});

test('a drawing is drawn no smaller than it is, unless no card could take it', () => {
  const [small, huge] = [drawing(100), drawing(6000)];
  expect([...share_pixels([new Map([[small, 0.1] as const, [huge, 1] as const])], 0).values()]).toEqual([1, 0.5]);
});
