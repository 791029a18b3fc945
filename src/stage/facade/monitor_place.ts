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

/** The first place from there on where no monitor lies: those of co-editors do not come in the order of their places. */
export function free_monitor_position(view: Size, monitors: PlacedMonitor[], height?: number): Point {
  let place = next_monitor_position(view, monitors.at(-1), height);
  for (const _ of monitors) {
    const covered = monitors.find(({ x, y }) => x === place.x && y === place.y);
    if (!covered) break;
    place = next_monitor_position(view, covered, height);
  }
  return place;
}

/** Where copied monitors go: where they were, unless one lies just there, which they would hide. */
export function places_of_copies(view: Size, monitors: PlacedMonitor[], copies: PlacedMonitor[]): Point[] {
  const placed = [...monitors];
  return copies.map(({ x, y, height }) => {
    const is_taken = placed.some((other) => other.x === x && other.y === y);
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
