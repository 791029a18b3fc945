export type XY = { x: number; y: number };

/** One side of a filled cell that faces an empty one; `dx` and `dy` point to the empty cell. */
type CellSide = XY & { dx: number; dy: number };

const SPAN = 2 ** 20;

/** A number that names a cell, for sets and maps. */
export const cellKey = (x: number, y: number) => (y + SPAN / 2) * SPAN + x + SPAN / 2;

/**
 * Walks around the filled areas of a grid: clockwise around each area, anticlockwise around each hole.
 * `topCells` are the filled cells that have an empty one above them.
 */
export function traceBoundaries(isFilled: (x: number, y: number) => boolean, topCells: XY[]): CellSide[][] {
  const visited = new Set<number>();
  const boundaries: CellSide[][] = [];
  for (const start of topCells) {
    if (visited.has(cellKey(start.x, start.y))) continue;
    const sides: CellSide[] = [];
    let side: CellSide = { x: start.x, y: start.y, dx: 0, dy: -1 };
    do {
      sides.push(side);
      const { x, y, dx, dy } = side;
      if (dy === -1) visited.add(cellKey(x, y));
      const aheadX = x - dy;
      const aheadY = y + dx;
      if (!isFilled(aheadX, aheadY)) side = { x, y, dx: -dy, dy: dx };
      else if (isFilled(aheadX + dx, aheadY + dy)) side = { x: aheadX + dx, y: aheadY + dy, dx: dy, dy: -dx };
      else side = { x: aheadX, y: aheadY, dx, dy };
    } while (side.x !== start.x || side.y !== start.y || side.dy !== -1);
    boundaries.push(sides);
  }
  return boundaries;
}
