import type { Point, Size } from '#document/project_document.ts';

/** By its upper left corner, with y up. */
type Box = Point & Size;
type Placed = Box & { from: number; has_moved: boolean };

const GAP = 10;

const overlap = (a: Box, b: Box) =>
  a.x < b.x + b.width && b.x < a.x + a.width && a.y - a.height < b.y && b.y - b.height < a.y;

/** Only a move uncovers anything: what the hand has put over each other in the view stays so. */
function move_past(box: Placed, others: Placed[], y_beside: (other: Placed) => number) {
  const is_covered = (other: Placed) => (box.has_moved || other.has_moved) && overlap(box, other);
  for (let other = others.find(is_covered); other; other = others.find(is_covered)) {
    box.y = y_beside(other);
    box.has_moved = true;
  }
}

/**
 * Where to draw boxes that were placed on a stage of another shape. Those outside the view come in and push the others
 * along, so that all keep their order from top to bottom. What nobody pushes stays.
 */
export function places_in_view(boxes: Box[], view: Size): Point[] {
  const [right, top] = [view.width / 2, view.height / 2];
  const placed = boxes.map((box): Placed => {
    const x = box.x < -right ? GAP - right : Math.min(box.x, Math.max(-right, right - box.width));
    const y = box.y > top ? top - GAP : Math.max(box.y, Math.min(top, box.height - top));
    // A value that grows at the right edge moves its own box only.
    return { ...box, x, y, from: box.y, has_moved: Math.abs(box.x) > right || Math.abs(y - box.y) > GAP };
  });
  const rows = placed.toSorted((a, b) => b.from - a.from);
  for (const [i, box] of rows.entries()) {
    move_past(box, rows.slice(0, i), (above) => above.y - above.height - GAP);
  }
  // What has been pushed out below comes in again.
  rows.reverse();
  for (const [i, box] of rows.entries()) {
    box.y = Math.max(box.y, box.height - top);
    move_past(box, rows.slice(0, i), (below) => below.y + GAP + box.height);
  }
  return placed.map(({ x, y }) => ({ x, y: Math.min(y, top) }));
}
