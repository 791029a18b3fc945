import { expect, test } from 'vitest';
import { make_room } from './make_room.ts';

type Box = [left: number, top: number, width: number, height: number];

const place = (boxes: Box[]) => {
  const areas = boxes.map(([left, top, width, height], index) => {
    return [String(index), { left, top, right: left + width, bottom: top + height }] as const;
  });
  const placed = make_room(new Map(areas));
  return areas.map(([id]) => [placed.get(id)?.left, placed.get(id)?.top]);
};

test.each<[string, Box[], number[][]]>([
  [
    'stay where they cover nothing',
    [
      [300, 0, 200, 90],
      [0, 0, 200, 90],
    ],
    [
      [300, 0],
      [0, 0],
    ],
  ],
  [
    'move down, one after the other',
    [
      [0, 200, 90, 150],
      [0, 0, 90, 150],
      [9, 100, 90, 150],
    ],
    [
      [0, 348],
      [0, 0],
      [9, 174],
    ],
  ],
  [
    'move right with their whole column',
    [
      [0, 0, 300, 90],
      [200, 0, 50, 90],
      [210, 500, 50, 90],
    ],
    [
      [0, 0],
      [324, 0],
      [334, 500],
    ],
  ],
])('scripts %s', (_, boxes, places) => expect(place(boxes)).toEqual(places));
