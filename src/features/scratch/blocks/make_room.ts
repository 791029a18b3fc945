import { type Area, shifted } from '#plyk';

/** Blocks are at most so many times as large here as in Scratch. */
const GROWTH = 1.5;
const GAP = 24;
/** Scripts whose left edges differ by less stand in one column. */
const SAME_COLUMN = 30;

/** Whether two scripts stood side by side before their blocks grew. */
function were_beside(a: Area, b: Area) {
  const old_bottom = ({ top, bottom }: Area) => top + (bottom - top) / GROWTH;
  return a.top < old_bottom(b) && b.top < old_bottom(a);
}

/** Scripts that would cover each other move apart: columns to the right, and within a column downwards. */
export function make_room(scripts: Map<string, Area>): Map<string, Area> {
  const columns: [string, Area][][] = [];
  for (const script of [...scripts].sort(([, a], [, b]) => a.left - b.left)) {
    const column = columns.at(-1);
    if (column?.[0] && script[1].left - column[0][1].left < SAME_COLUMN) column.push(script);
    else columns.push([script]);
  }
  const beside: [string, Area][] = [];
  let way = 0;
  for (const column of columns) {
    for (const [, area] of column) {
      for (const [, other] of beside) if (were_beside(area, other)) way = Math.max(way, other.right + GAP - area.left);
    }
    beside.push(...column.map(([id, area]): [string, Area] => [id, shifted(area, [way, 0])]));
  }

  const placed = new Map<string, Area>();
  for (const [id, area] of beside.sort(([, a], [, b]) => a.top - b.top)) {
    const above = [...placed.values()].filter(({ left, right }) => left < area.right && right > area.left);
    const top = Math.max(area.top, ...above.map(({ bottom }) => bottom + GAP));
    placed.set(id, shifted(area, [0, top - area.top]));
  }
  return placed;
}
