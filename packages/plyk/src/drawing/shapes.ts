// Outlines of the blocks and the rules of a row, as pure functions.
// Everything is in px at scale 1; the origin of a block is the top left corner of its first bar.

export const SIZE = {
  /** Height of a statement row. */
  bar: 40,
  reporter: 36,
  /** Height of white slots, menus and empty conditions. */
  slot: 28,
  /** Least space above and below a plugged-in reporter. */
  rise: 2,
  corner: 2,
  /** Inside corners of a mouth. */
  inner: 4,
  /** Width of the left edge of a C-shape. */
  spine: 16,
  /** Height of an empty mouth. */
  mouth: 32,
  /** Height of the closing arm. */
  foot: 16,
  foot_width: 96,
  text_pad: 12,
  /** Space from the last text to a round end. */
  text_end: 16,
  gap: 8,
  bar_min: 72,
  reporter_min: 56,
  slot_min: 44,
  condition_width: 52,
  /** Radius of the head of a hat; its centre lies at (0, 18). */
  head: 22,
  head_icon: 38,
  /** Two paper edges under a folded block. */
  fold: 8,
  notch_x: 20,
  notch_width: 26,
  notch_depth: 4,
  font: 16,
} as const;

/** The silhouette of a whole block: a statement bar, a round value or a pointed condition. */
export type BlockOutline = 'bar' | 'capsule' | 'hex';

/** What stands in a row. A `block` is a plugged-in reporter, which keeps less distance to the edge. */
export type RowItem = {
  shape: 'text' | 'icon' | 'capsule' | 'hex';
  width: number;
  height: number;
  block?: boolean;
};

/** One bar of a statement block; `mouth` is the height of the opening below it. */
export type Arm = { width: number; height: number; mouth?: number };

const r2 = (value: number) => Math.round(value * 100) / 100;

/** Baseline of a text whose line box has this height. */
export const baseline = (height: number) => r2(height / 2 + SIZE.font * 0.365);

export function capsule_path(width: number, height: number) {
  const r = height / 2;
  return `M${r} 0H${r2(width - r)}a${r} ${r} 0 0 1 0 ${height}H${r}a${r} ${r} 0 0 1 0 ${-height}z`;
}

/** Pointed ends at 45 degrees with softened corners. */
export function hex_path(width: number, height: number) {
  const h = height / 2;
  const s = 2; // softening
  return (
    `M${s} ${h - s}L${h - s} ${s}Q${h} 0 ${h + s} 0H${r2(width - h - s)}Q${r2(width - h)} 0 ${r2(width - h + s)} ${s}` +
    `L${r2(width - s)} ${h - s}Q${r2(width)} ${h} ${r2(width - s)} ${h + s}L${r2(width - h + s)} ${height - s}` +
    `Q${r2(width - h)} ${height} ${r2(width - h - s)} ${height}H${h + s}Q${h} ${height} ${h - s} ${height - s}` +
    `L${s} ${h + s}Q0 ${h} ${s} ${h - s}z`
  );
}

/** The notch, drawn along a horizontal edge; direction 1 to the right, -1 to the left. */
function notch(direction: 1 | -1) {
  const depth = SIZE.notch_depth;
  const slope = 6 * direction;
  const flat = SIZE.notch_width * direction - 2 * slope;
  return `c${slope / 2} 0 ${slope / 2} ${depth} ${slope} ${depth}h${flat}c${slope / 2} 0 ${slope / 2} ${-depth} ${slope} ${-depth}`;
}

type StatementEdges = { head: boolean; notch: boolean; previous: boolean; next: boolean };

/** Outline of a statement block with its arms from top to bottom: one for a bar, two for a loop, three for an if-else. */
export function statement_path(arms: Arm[], edges: StatementEdges) {
  const { corner, inner, spine, notch_x, notch_width, head: radius } = SIZE;
  const rise = SIZE.bar - radius; // height of the head's centre
  const mouth_notch_end = spine + notch_x + notch_width;
  let path = edges.head
    ? `M0 ${SIZE.bar}A${radius} ${radius} 0 1 1 ${r2(Math.sqrt(radius * radius - rise * rise))} 0`
    : `M0 ${corner}a${corner} ${corner} 0 0 1 ${corner} ${-corner}`;
  if (edges.notch && edges.previous) path += `H${notch_x}${notch(1)}`;
  let y = 0;
  for (const arm of arms) {
    const r = arm.height / 2;
    // The notch of a mouth needs a straight edge.
    const straight = edges.notch && arm.mouth ? Math.max(arm.width - r, mouth_notch_end) : arm.width - r;
    path += `H${r2(straight)}a${r} ${r} 0 0 1 0 ${arm.height}`;
    y += arm.height;
    if (!arm.mouth) continue;
    if (edges.notch) path += `H${mouth_notch_end}${notch(-1)}`;
    y += arm.mouth;
    path += `H${spine + inner}a${inner} ${inner} 0 0 0 ${-inner} ${inner}V${r2(y - inner)}a${inner} ${inner} 0 0 0 ${inner} ${inner}`;
  }
  if (edges.notch && edges.next) path += `H${notch_x + notch_width}${notch(-1)}`;
  return edges.head && y === SIZE.bar
    ? `${path}H0z`
    : `${path}H${corner}a${corner} ${corner} 0 0 1 ${-corner} ${-corner}z`;
}

/** Two paper edges under a folded block, the upper one first; they add `SIZE.fold` to its height. */
export function fold_paths(width: number, height: number) {
  const edge = (inset: number, y: number) => `M0 ${y}H${r2(width - inset)}a4 4 0 0 1 -4 4H2a2 2 0 0 1 -2 -2z`;
  return [edge(14, height), edge(20, height + 4)] as const;
}

const is_flat = (item: RowItem) => item.shape === 'text' || item.shape === 'icon';

/** Space between the end of a block and its first or last item, so that edges run parallel. */
function end_pad(outer: 'capsule' | 'hex', outer_height: number, item: RowItem) {
  if (is_flat(item)) return outer === 'hex' ? SIZE.text_end + 2 : SIZE.text_end - 2;
  const margin = (outer_height - item.height) / 2;
  const r = item.height / 2;
  if (outer === 'hex') return Math.ceil(item.shape === 'hex' ? margin * Math.SQRT2 : (r + margin) * Math.SQRT2 - r);
  return item.shape === 'hex' ? Math.max(margin, 6) : margin;
}

type RowLayout = { width: number; height: number; places: [x: number, y: number][] };

/** Places the items of one row from left to right. `start` is where a hat's row begins. */
export function layout_row(outer: BlockOutline, items: RowItem[], start?: number): RowLayout {
  const least = outer === 'bar' ? SIZE.bar : SIZE.reporter;
  const min = outer === 'bar' ? SIZE.bar_min : SIZE.reporter_min;
  let height: number = least;
  for (const item of items) {
    if (!is_flat(item)) height = Math.max(height, item.height + (item.block ? 2 * SIZE.rise : 8));
  }
  const first = items[0];
  const last = items.at(-1);
  let x = start ?? 0;
  if (start === undefined && first) {
    x = outer === 'bar' ? SIZE.text_pad - (first.shape === 'text' ? 0 : 4) : end_pad(outer, height, first);
  }
  const places: [number, number][] = [];
  for (const item of items) {
    places.push([x, (height - item.height) / 2]);
    x += item.width + SIZE.gap;
  }
  const content = last ? x - SIZE.gap + end_pad(outer === 'bar' ? 'capsule' : outer, height, last) : x;
  const width = Math.ceil(Math.max(content, min));
  const shift = outer === 'bar' ? 0 : (width - content) / 2;
  return { width, height, places: places.map(([left, top]) => [r2(left + shift), r2(top)]) };
}
