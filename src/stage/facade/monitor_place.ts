import type { Point, Size } from '#document/project_document.ts';

const MARGIN = 10;
const STEP = 60;
const WIDTH = 180;

export type PlacedMonitor = Point & { height?: number };

/** Where the next monitor goes, with y up: below the last one, else at the top of the next column. */
export function next_monitor_position(view: Size, last?: PlacedMonitor, height = STEP): Point {
  if (!last) return { x: MARGIN - view.width / 2, y: view.height / 2 - MARGIN };
  // Only lists are higher than a step.
  const step = Math.max(STEP, (last.height ?? 0) + MARGIN);
  return adjust_monitor_position({ x: last.x, y: last.y - step }, height, view);
}

const lies_there = (place: Point, { x, y }: Point) => x === place.x && y === place.y;

/** Whether two monitors in a column cover each other, the first in its place with the height. */
const covers = (place: Point, height: number, other: PlacedMonitor) =>
  Math.abs(other.x - place.x) < WIDTH && other.y > place.y - height && place.y > other.y - (other.height ?? STEP);

export const do_overlap = (a: PlacedMonitor, b: PlacedMonitor) => covers(a, a.height ?? STEP, b);

/** The first place from there on where no monitor lies: users move them, and those of co-editors come in any order. */
export function free_monitor_position(view: Size, monitors: PlacedMonitor[], height = STEP): Point {
  const first = next_monitor_position(view, monitors.at(-1), height);
  const search = (is_taken: (place: Point, other: PlacedMonitor) => boolean) => {
    let place = first;
    for (const _ of [first, ...monitors]) {
      const other = monitors.find((monitor) => is_taken(place, monitor));
      if (!other) return place;
      place = next_monitor_position(view, { x: place.x, y: other.y, height: other.height }, height);
    }
    return undefined;
  };
  // On a full stage none may lie exactly on another.
  return search((place, other) => covers(place, height, other)) ?? search(lies_there) ?? first;
}

/** Where copied monitors go: where they were, unless one lies just there, which they would hide. */
export function places_of_copies(view: Size, monitors: PlacedMonitor[], copies: PlacedMonitor[]): Point[] {
  const placed = [...monitors];
  return copies.map(({ x, y, height }) => {
    const is_taken = placed.some((other) => lies_there(other, { x, y }));
    const place = is_taken ? free_monitor_position(view, placed, height) : { x, y };
    placed.push({ ...place, height });
    return place;
  });
}

/** Keeps a monitor whose upper left corner is the point inside the view. */
function adjust_monitor_position({ x, y }: Point, height: number, view: Size): Point {
  const [right, top] = [view.width / 2, view.height / 2];
  const is_out_at_top = x < -right || y > top;
  const is_out_at_bottom = y - height < -top;
  if (!is_out_at_top && !is_out_at_bottom) return { x, y };
  const column = is_out_at_bottom ? x + WIDTH + MARGIN : MARGIN - right;
  return { x: column + WIDTH + MARGIN > right ? MARGIN - right : column, y: top - MARGIN };
}
