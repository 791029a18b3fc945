/**
 * A menu begins at `x` and `y`. Where it has no room there, it ends at `x_end` and `y_end`: at the same point, unless
 * it is to leave its opener free.
 */
export type MenuPlace = { x: number; y: number; x_end?: number; y_end?: number };

/** Right of its opener, or else left of it. */
export function beside(opener: Element): MenuPlace {
  const { left, top, right, bottom } = opener.getBoundingClientRect();
  return { x: right + 2, x_end: left - 2, y: top, y_end: bottom };
}

/** Under its opener, or else over it. */
export function below(opener: Element, gap = 0): MenuPlace {
  const { left, top, right, bottom } = opener.getBoundingClientRect();
  return { x: left, x_end: right, y: bottom + gap, y_end: top - gap };
}

/** Where something of that length begins in a room that starts at 0, so that nothing is cut off. */
export const fit_in = (room: number, length: number, start: number, end = start) =>
  Math.max(0, start + length <= room ? start : Math.min(end, room) - length);
