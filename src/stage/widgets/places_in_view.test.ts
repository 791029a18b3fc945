import { expect, test } from 'vitest';
import { places_in_view } from './places_in_view.ts';

test('monitors of a portrait stage all show on a landscape one, none over another', () => {
  const box = (x: number, y: number) => ({ x, y, width: 120, height: 50 });
  const boxes = [box(-300, 440), box(-300, 380), box(-300, 200), box(500, -400)];
  expect(places_in_view(boxes, { width: 900, height: 560 })).toEqual([
    { x: -300, y: 280 },
    { x: -300, y: 140 },
    { x: -300, y: 200 },
    { x: 330, y: -230 },
  ]);
});
