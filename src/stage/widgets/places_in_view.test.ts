import { expect, test } from 'vitest';
import { places_in_view } from './places_in_view.ts';

const box = (x: number, y: number) => ({ x, y, width: 120, height: 50 });
const portrait = { width: 620, height: 900 };
const landscape = { width: 1280, height: 720 };

test.each([
  ['at the top, of which the last fits', [box(-300, 320), box(-300, 440), box(-300, 380)], landscape, [230, 350, 290]],
  ['at the bottom', [box(-300, -340), box(-300, -400), box(-300, -100)], landscape, [-250, -310, -100]],
  ['side by side', [box(-630, 350), box(-440, 350), box(500, 350), box(360, 350)], portrait, [350, 290, 350, 290]],
])('monitors come into view in their order, none over another: those %s', (_, boxes, view, y) => {
  const places = places_in_view(boxes, view);
  expect(places.map((place) => place.y)).toEqual(y);
  for (const { x } of places) expect(Math.abs(x + 60)).toBeLessThanOrEqual(view.width / 2 - 60);
});

test('in the view the hand may put monitors over each other, also while a value grows at the edge', () => {
  const boxes = [box(190, 100), { ...box(185, 60), width: 160 }, box(190, 450)];
  expect(places_in_view(boxes, portrait)).toEqual([
    { x: 190, y: 100 },
    { x: 150, y: 60 },
    { x: 190, y: 450 },
  ]);
});

test('monitors for which a column has no room go to the next one', () => {
  const list = (y: number) => ({ x: -620, y, width: 272, height: 448 });
  expect(places_in_view([box(-620, 350), box(-620, 296), list(242), list(-172)], landscape)).toEqual([
    { x: -620, y: 350 },
    { x: -620, y: 290 },
    { x: -348, y: 350 },
    { x: -620, y: 88 },
  ]);
});
