import type { Point, Size } from '#document/project_document.ts';

/** By its upper left corner, with y up. */
type Box = Point & Size;
/** Where a box begins and how long it is along the way in which boxes are pushed. */
type Placed = { left: number; right: number; start: number; length: number; has_moved: boolean };

const GAP = 10;
/** No stage has room for more. All others only come into view, or a project with thousands would stall the page. */
const MAX_MOVED = 200;

/** By where they begin: a box that has gone past one need not look at it again. */
const insert = (list: Placed[], box: Placed) =>
  void list.splice(list.findLastIndex(({ start }) => start <= box.start) + 1, 0, box);

function move_past(box: Placed, others: Placed[]) {
  for (const other of others) {
    if (other.start >= box.start + box.length) return;
    if (box.left >= other.right || other.left >= box.right || box.start >= other.start + other.length) continue;
    box.start = other.start + other.length + GAP;
    box.has_moved = true;
  }
}

/**
 * Each box goes on past those before it in the list. Only a move uncovers anything: what the hand has put over each other
 * in the view stays so.
 */
function push_apart(boxes: Placed[]) {
  const passed: Placed[] = [];
  const moved: Placed[] = [];
  for (const box of boxes) {
    if (moved.length < MAX_MOVED) {
      if (!box.has_moved) move_past(box, moved);
      if (box.has_moved) move_past(box, passed);
    }
    insert(passed, box);
    if (box.has_moved) insert(moved, box);
  }
}

/** The first place from the top, in its own column or from the left, where a box of this size covers none. */
function find_room(box: Placed, others: Placed[], { width, height }: Size): Placed | undefined {
  const column = box.right - box.left + GAP;
  const lefts = [box.left];
  for (let left = GAP - width / 2; left + column <= width / 2; left += column) lefts.push(left);
  for (const left of lefts) {
    const found = { ...box, left, right: left + column - GAP, start: GAP - height / 2 };
    move_past(found, others);
    if (found.start + found.length <= height / 2) return found;
  }
  return undefined;
}

/**
 * Where to draw boxes that were placed on a stage of another shape. Those outside the view come in and push the others
 * along, so that all keep their order from top to bottom. What nobody pushes stays, and what is pushed out goes where there
 * is room.
 */
export function places_in_view(boxes: Box[], view: Size): Point[] {
  const [right, top] = [view.width / 2, view.height / 2];
  const placed = boxes.map((box): Placed => {
    const x = box.x < -right ? GAP - right : Math.min(box.x, Math.max(-right, right - box.width));
    const y = box.y > top ? top - GAP : Math.max(box.y, Math.min(top, box.height - top));
    // A value that grows at the right edge moves its own box only.
    const has_moved = Math.abs(box.x) > right || Math.abs(y - box.y) > GAP;
    return { left: x, right: x + box.width, start: -y, length: box.height, has_moved };
  });
  const from_top = [...boxes.keys()].sort((a, b) => (boxes[b] as Box).y - (boxes[a] as Box).y);
  const rows = from_top.map((i) => placed[i] as Placed);
  push_apart(rows);
  // What has been pushed out below comes in again, and pushes upwards.
  for (const box of rows) box.start = Math.max(-(box.start + box.length), -top);
  push_apart(rows.reverse());
  for (const box of rows) box.start = -(box.start + box.length);
  const in_view: Placed[] = [];
  for (const box of rows) if (box.start >= -top) insert(in_view, box);
  for (const box of rows.reverse()) {
    if (box.start >= -top) continue;
    const room = find_room(box, in_view, view);
    Object.assign(box, room ?? { start: -top });
    if (room) insert(in_view, box);
  }
  return placed.map(({ left, start }) => ({ x: left, y: -start }));
}
