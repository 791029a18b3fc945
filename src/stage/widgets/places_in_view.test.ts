import { expect, test } from 'vitest';
import { places_in_view } from './places_in_view.ts';

const box = (x: number, y: number) => ({ x, y, width: 120, height: 50 });

test('monitors of a portrait stage all show on a landscape one, none over another', () => {
  const boxes = [box(-300, 440), box(-300, 380), box(-300, 200), box(500, -400)];
  expect(places_in_view(boxes, { width: 900, height: 560 })).toEqual([
    { x: -300, y: 280 },
    { x: -300, y: 140 },
    { x: -300, y: 200 },
    { x: 330, y: -230 },
  ]);
});

test('monitors that come into view keep their order, whichever was added first', () => {
  const boxes = [box(-300, 320), box(-300, 440), box(-300, 380)];
  expect(places_in_view(boxes, { width: 900, height: 560 }).map(({ y }) => y)).toEqual([160, 280, 220]);
});
