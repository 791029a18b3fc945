import type { Point } from '#document/project_document.ts';

/** Those of the points that an elastic band around all of them would touch with a corner. */
export function convex_hull(points: Point[]): Point[] {
  const sorted = points.toSorted((a, b) => a.x - b.x || a.y - b.y);
  return [...half_hull(sorted), ...half_hull(sorted.reverse())];
}

/** Without the last point, with which the other half begins. */
function half_hull(sorted: Point[]): Point[] {
  const hull: Point[] = [];
  for (const point of sorted) {
    while (hull.length > 1 && !turns(hull.at(-2) as Point, hull.at(-1) as Point, point)) hull.pop();
    hull.push(point);
  }
  return hull.length > 1 ? hull.slice(0, -1) : hull;
}

const turns = (a: Point, b: Point, c: Point) => (b.x - a.x) * (c.y - b.y) > (b.y - a.y) * (c.x - b.x);
