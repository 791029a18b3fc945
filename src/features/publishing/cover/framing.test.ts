import { expect, test } from 'vitest';
import { CENTRED, drag_image, place_image } from './framing.ts';

test.each([
  ['a wide image', 2, 1, [0.25, 0.25], { left: -0.25, top: 0, width: 2, height: 1 }],
  ['a tall image beyond its edge', 0.5, 1, [0, -9], { left: 0, top: -1, width: 1, height: 2 }],
  ['a zoomed square', 1, 2, [9, -0.25], { left: 0, top: -0.75, width: 2, height: 2 }],
] as const)('dragging %s keeps the window covered', (_what, aspect, scale, [dx, dy], place) => {
  expect(place_image(drag_image({ ...CENTRED, scale }, aspect, dx, dy), aspect)).toEqual(place);
});

test('zooming out from a corner leaves no gap', () => {
  const corner = drag_image({ ...CENTRED, scale: 2 }, 1, 9, 9);
  expect(place_image({ ...corner, scale: 1 }, 1)).toEqual({ left: 0, top: 0, width: 1, height: 1 });
});
