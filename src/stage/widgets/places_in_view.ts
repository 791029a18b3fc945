import { clamp } from '#app/utils/numbers.ts';
import type { Point, Size } from '#document/project_document.ts';

/** By its upper left corner, with y up. */
type Box = Point & Size;

const GAP = 10;

const overlap = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y - a.height < b.y && b.y - b.height < a.y;

/**
 * Where to draw boxes that were placed on a stage of another shape. Those inside the view stay; the others come in,
 * and move down past what they would cover for as long as there is room.
 */
export function places_in_view(boxes: Box[], view: Size): Point[] {
  const [right, top] = [view.width / 2, view.height / 2];
  const placed = boxes.map((box) => ({
    ...box,
    from: box.y,
    x: clamp(box.x, -right, Math.max(-right, right - box.width)),
    y: clamp(box.y, Math.min(top, box.height - top), top),
  }));
  const taken = placed.filter(({ y, from }) => y === from);
  const moved = placed.filter(({ y, from }) => y !== from).sort((a, b) => b.from - a.from);
  for (const box of moved) {
    for (const other of taken.toSorted((a, b) => b.y - a.y)) {
      const below = other.y - other.height - GAP;
      if (overlap(box, other) && below - box.height >= -top) box.y = below;
    }
    taken.push(box);
  }
  return placed.map(({ x, y }) => ({ x, y }));
}
