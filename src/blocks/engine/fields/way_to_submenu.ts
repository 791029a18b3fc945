export type Point = { x: number; y: number };

/** A hand does not move in a straight line: so far it may start aside, and pass above or below, in px. */
const START = 8;
const ASIDE = 20;

/** Whether a pointer that comes from a point may be on its way to something that lies left or right of there. */
export function is_on_way(from: Point, at: Point, goal: Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>): boolean {
  const is_right = goal.left + goal.right > 2 * from.x;
  const start = from.x + (is_right ? -START : START);
  const end = is_right ? goal.left : goal.right;
  const part = (at.x - start) / (end - start);
  if (part < 0 || part > 1) return false;
  const [top, bottom] = [goal.top - ASIDE, goal.bottom + ASIDE].map((edge) => from.y + (edge - from.y) * part);
  return at.y >= (top ?? 0) && at.y <= (bottom ?? 0);
}
