/*
 * Holds the hull against its definition: in a ring of directions, the farthest of the hull's
 * points must lie as far out as the farthest of all points, with no more corners than the case
 * allows.
 */
import { expect, test } from 'vitest';
import type { Point } from '#document/project_document.ts';
import { convex_hull } from './convex_hull.ts';

/**
 * Steps of one radian, so both circles start at (radius, 0) and the case with two places gets (8,
 * 0) twice.
 */
const circle = (count: number, radius: number): Point[] =>
  Array.from({ length: count }, (_, i) => ({ x: radius * Math.cos(i), y: radius * Math.sin(i) }));
const square = [0, 12, 24, 36].flatMap((x) => [0, 12, 24, 36].map((y) => ({ x, y })));

test.each([
  ['a disc', [...circle(20, 50), ...circle(300, 40)], 20],
  ['a grid', square, 4],
  ['a slanting line', [3, 1, 0, 2].map((i) => ({ x: i, y: 2 * i })), 2],
  ['an upright line', [3, 1, 0, 2].map((i) => ({ x: 5, y: i })), 2],
  ['two places, one of them twice', [...circle(1, 8), ...circle(2, 8)], 2],
  ['nothing', [], 0],
])('the hull of %s reaches as far as all of its points, in every direction', (_, points, most) => {
  const hull = convex_hull(points);
  expect(hull.length).toBeLessThanOrEqual(most);
  // Up to 7 passes a full turn of about 6.28. Without points both sides are -Infinity, which still
  // match.
  for (let angle = 0; angle < 7; angle += 0.1) {
    const reach = (some: Point[]) => Math.max(...some.map(({ x, y }) => x * Math.cos(angle) + y * Math.sin(angle)));
    expect(reach(hull)).toBe(reach(points));
  }
});
