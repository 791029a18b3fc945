import { expect, test } from 'vitest';
import type { Point } from '#document/project_document.ts';
import { do_overlap, free_monitor_position, next_monitor_position, places_of_copies } from './monitor_place.ts';

test('new monitors fill the stage column by column, then begin again at the left', () => {
  const view = { width: 620, height: 900 };
  const places: Point[] = [];
  for (let i = 0; i < 43; i++) places.push(next_monitor_position(view, places.at(-1)));
  expect(places[0]).toEqual({ x: -300, y: 440 });
  expect(places[1]).toEqual({ x: -300, y: 380 });
  expect(places[14]).toEqual({ x: -110, y: 440 });
  expect(places[28]).toEqual({ x: 80, y: 440 });
  expect(places[42]).toEqual({ x: -300, y: 440 });
});

test('a new monitor goes below a list, however long that is', () => {
  const view = { width: 620, height: 900 };
  expect(next_monitor_position(view, { x: -300, y: 380, height: 240 })).toEqual({ x: -300, y: 130 });
  expect(next_monitor_position(view, { x: -300, y: -200, height: 240 })).toEqual({ x: -110, y: 440 });
});

test('a list for which there is no room below goes to the next column', () => {
  const view = { width: 1280, height: 720 };
  expect(next_monitor_position(view, { x: -300, y: -60 }, 246)).toEqual({ x: -110, y: 350 });
});

test('a new monitor takes no place of another, whichever came last', () => {
  const view = { width: 620, height: 900 };
  const monitors = [440, 376, 248, 312].map((y) => ({ x: -300, y, height: 54 }));
  expect(free_monitor_position(view, monitors)).toEqual({ x: -300, y: 184 });
});

test('a new monitor covers none that a user has moved', () => {
  const view = { width: 620, height: 900 };
  const moved = { x: -300, y: 410, height: 62 };
  expect(free_monitor_position(view, [moved, { x: 130, y: -400 }])).toEqual({ x: -300, y: 338 });
});

test.each([
  ['the list', { x: -300, y: 380, height: 246 }, true],
  ['a list below it', { x: -300, y: 190, height: 246 }, false],
  ['one in the next column', { x: -110, y: 260 }, false],
])('a monitor that two friends add at the same moment may lie over that of the other: %s', (_, other, expected) => {
  const variable = { x: -300, y: 260 };
  expect([do_overlap(variable, other), do_overlap(other, variable)]).toEqual([expected, expected]);
});

test('copied monitors hide neither their originals nor each other', () => {
  const view = { width: 620, height: 900 };
  const original = { x: -300, y: 440 };
  const elsewhere = { x: 17, y: -5 };
  expect(places_of_copies(view, [original], [original, elsewhere, original, elsewhere])).toEqual([
    { x: -300, y: 380 },
    elsewhere,
    { x: 17, y: -65 },
    { x: 17, y: -125 },
  ]);
});
