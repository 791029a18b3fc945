import { earcut } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import type { Point } from '#document/project_document.ts';
import { signed_area } from './opaque_pixels.ts';

/** Pixels by which the polygons may stray from the outline. */
const TOLERANCE = 5;
/** What the physics engine takes in one polygon. */
const MAX_CORNERS = 8;

/** Convex polygons that together cover what an outline encloses. */
export function convex_groups(outline: Point[]): Point[][] {
  // A thin stroke must not be simplified away. An outline has one point for each pixel of its length.
  const thickness = signed_area(outline) / outline.length;
  const corners = simplify(outline, clamp(thickness / 4, 1, TOLERANCE));
  if (corners.length < 3) return [];
  const indexes = earcut(corners.flatMap(({ x, y }) => [x, y]));
  const triangles: Point[][] = [];
  for (let i = 0; i < indexes.length; i += 3) {
    triangles.push(indexes.slice(i, i + 3).map((index) => corners[index] as Point));
  }
  return merge_while_convex(triangles.map((triangle) => (turn(triangle, 1) < 0 ? triangle.toReversed() : triangle)));
}

/** Leaves out the points of a closed line that lie within the tolerance of the line without them. */
function simplify(line: Point[], tolerance: number): Point[] {
  const start = line[0];
  if (!start) return [];
  const farthest = line.reduce((best, point, i) => {
    return distance_squared(point, start, start) > distance_squared(line[best] as Point, start, start) ? i : best;
  }, 0);
  return [line.slice(0, farthest + 1), [...line.slice(farthest), start]].flatMap((half) =>
    simplify_open(half, tolerance),
  );
}

/** Without the last point. */
function simplify_open(line: Point[], tolerance: number): Point[] {
  const from = line[0];
  const to = line.at(-1);
  if (!from || !to || line.length < 2) return [];
  let farthest = 0;
  let distance = tolerance ** 2;
  for (const [i, point] of line.entries()) {
    const squared = distance_squared(point, from, to);
    if (squared > distance) [farthest, distance] = [i, squared];
  }
  if (!farthest) return [from];
  return [line.slice(0, farthest + 1), line.slice(farthest)].flatMap((part) => simplify_open(part, tolerance));
}

function distance_squared(point: Point, from: Point, to: Point) {
  const x = to.x - from.x;
  const y = to.y - from.y;
  const length_squared = x * x + y * y;
  const along = length_squared ? ((point.x - from.x) * x + (point.y - from.y) * y) / length_squared : 0;
  const clamped = clamp(along, 0, 1);
  return (point.x - from.x - clamped * x) ** 2 + (point.y - from.y - clamped * y) ** 2;
}

const corner = (polygon: Point[], i: number) => polygon[(i + polygon.length) % polygon.length] as Point;

/** Above 0 where a polygon turns to the right on the screen. */
function turn(polygon: Point[], i: number) {
  const [a, b, c] = [corner(polygon, i - 1), corner(polygon, i), corner(polygon, i + 1)];
  return (b.x - a.x) * (c.y - b.y) - (b.y - a.y) * (c.x - b.x);
}

const is_convex = (polygon: Point[]) => polygon.every((_, i) => turn(polygon, i) >= 0);

/** Takes neighbours together as long as they stay convex: fewer shapes for the physics engine. */
function merge_while_convex(polygons: Point[][]): Point[][] {
  const merged: Point[][] = [];
  for (const polygon of polygons) {
    let grown = polygon;
    for (let i = merged.length - 1; i >= 0; i--) {
      const union = join_at_shared_edge(grown, merged[i] as Point[]);
      if (union && union.length <= MAX_CORNERS && is_convex(union)) {
        grown = union;
        merged.splice(i, 1);
      }
    }
    merged.push(grown);
  }
  return merged;
}

function join_at_shared_edge(a: Point[], b: Point[]): Point[] | undefined {
  for (const [i, from] of a.entries()) {
    const j = b.indexOf(from);
    if (j < 0 || corner(b, j - 1) !== corner(a, i + 1)) continue;
    // From the end of the shared edge round a to its start, then round b.
    const rest_of_a = a.map((_, k) => corner(a, i + 1 + k));
    const rest_of_b = b.slice(0, -2).map((_, k) => corner(b, j + 1 + k));
    return [...rest_of_a, ...rest_of_b];
  }
  return undefined;
}
