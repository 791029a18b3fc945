/** Parts of the workspace, in workspace units. */
export type Area = { left: number; top: number; right: number; bottom: number };

/**
 * Stays infinite when grown or shifted. BlockCanvas.update compares with this very object, so an
 * equal copy would bring back its limit on heaps.
 */
export const EVERYWHERE: Area = {
  left: Number.NEGATIVE_INFINITY,
  top: Number.NEGATIVE_INFINITY,
  right: Number.POSITIVE_INFINITY,
  bottom: Number.POSITIVE_INFINITY,
};

/**
 * A point at the origin, not a neutral start for `joined`: with 10 to 20 it would give 0 to 20.
 */
export const NOWHERE: Area = { left: 0, top: 0, right: 0, bottom: 0 };

export const grown = (area: Area, by: number): Area => ({
  left: area.left - by,
  top: area.top - by,
  right: area.right + by,
  bottom: area.bottom + by,
});

export const shifted = (area: Area, [x, y]: [number, number]): Area => ({
  left: area.left + x,
  top: area.top + y,
  right: area.right + x,
  bottom: area.bottom + y,
});

export const joined = (a: Area, b: Area): Area => ({
  left: Math.min(a.left, b.left),
  top: Math.min(a.top, b.top),
  right: Math.max(a.right, b.right),
  bottom: Math.max(a.bottom, b.bottom),
});

/**
 * Edges that merely touch do not count: 0 to 10 and 10 to 20 are apart.
 */
export const overlap = (a: Area, b: Area) =>
  a.left < b.right && a.right > b.left && a.top < b.bottom && a.bottom > b.top;

/**
 * Shared edges count as inside, so a view scrolled by exactly STEP is still covered by the last
 * drawing.
 */
export const contains = (outer: Area, inner: Area) =>
  outer.left <= inner.left && outer.right >= inner.right && outer.top <= inner.top && outer.bottom >= inner.bottom;

/** The point itself when it lies in the area. */
export const nearest_in = ({ left, top, right, bottom }: Area, x: number, y: number): [x: number, y: number] => [
  Math.max(Math.min(x, right), left),
  Math.max(Math.min(y, bottom), top),
];
