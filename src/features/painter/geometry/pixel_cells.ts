import { cellKey, traceBoundaries, type XY } from './grid_boundaries.ts';

/** The cell that holds a point, on a grid whose lines cross at `origin`. */
export const snapToPixelCell = (point: XY, origin: XY, size: number): XY => ({
  x: Math.floor((point.x - origin.x) / size),
  y: Math.floor((point.y - origin.y) / size),
});

/** The cells after `from` on the way to `to`. Each shares a side with the one before, so a quick stroke has no gaps. */
export function cellsBetween(from: XY, to: XY): XY[] {
  const [columns, rows] = [Math.abs(to.x - from.x), Math.abs(to.y - from.y)];
  const cells: XY[] = [];
  for (let column = 0, row = 0; column < columns || row < rows; ) {
    if ((column + 0.5) * rows < (row + 0.5) * columns) column++;
    else row++;
    cells.push({ x: from.x + column * Math.sign(to.x - from.x), y: from.y + row * Math.sign(to.y - from.y) });
  }
  return cells;
}

/** The corners of the cells' outline, in cells, moved outwards by `margin`. */
export function outlineOfCells(cells: XY[], margin: number): XY[][] {
  const filled = new Set(cells.map(({ x, y }) => cellKey(x, y)));
  const isFilled = (x: number, y: number) => filled.has(cellKey(x, y));
  const topCells = cells.filter(({ x, y }) => !isFilled(x, y - 1));
  return traceBoundaries(isFilled, topCells).map((sides) =>
    sides.flatMap(({ x, y, dx, dy }, index) => {
      const next = sides[(index + 1) % sides.length];
      if (!next || (next.dx === dx && next.dy === dy)) return [];
      return {
        x: x + (1 + dx - dy) / 2 + (dx + next.dx) * margin,
        y: y + (1 + dy + dx) / 2 + (dy + next.dy) * margin,
      };
    }),
  );
}
