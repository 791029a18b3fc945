import { type Area, overlap } from '../drawing/area.ts';
import { reach_between } from '../drawing/block_layout.ts';
import { SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { note_colours } from '../drawing/theme.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { bring_into_view } from './bring_into_view.ts';
import { HEAD_HEIGHT, NotePaper, paper_height } from './note_paper.ts';

type Place = [x: number, y: number];

const WIDTH = 140;
const HEIGHT = 80;
const THREAD = 20;

/** The lower edge of the row in which a value stands among others. */
function get_row_edge(value: BlockSvg): number | undefined {
  let holder = value;
  while (holder.output_connection && holder.parent_block) holder = holder.parent_block;
  if (holder === value) return undefined;
  const top = value.get_location()[1];
  let edge = holder.get_location()[1];
  for (const { height, mouth = 0 } of holder.layout.arms) {
    edge += height;
    if (edge > top) break;
    edge += mouth;
  }
  return edge;
}

/** Clear of the blocks beside and below, and of the notes that hang there already. */
function hanging_area(block: BlockSvg, height: number, others: Area[]): Area {
  const middle = SIZE.bar / 2;
  const y = block.get_location()[1];
  const root = block.get_root_block();
  const top = y + middle - HEAD_HEIGHT + 4;
  const beside = (reach: number): Area => {
    const left = reach + THREAD;
    return { left, top, right: left + WIDTH, bottom: top + height };
  };
  let area = beside(reach_between(root, root.get_location(), y, y + middle + height));
  const find_covered = () => others.find((other) => overlap(other, area));
  for (let covered = find_covered(); covered; covered = find_covered()) area = beside(covered.right);
  return area;
}

const note_of = (block: BlockSvg) => ({
  text: block.get_comment_text() ?? '',
  theme: 'YELLOW_COMMENT',
  width: WIDTH,
  height: HEIGHT,
});

const heights = new WeakMap<BlockSvg, { text: string; height: number }>();

/** Breaking a text into lines takes long, and scripts are measured at every edit. */
function get_paper_height(block: BlockSvg) {
  const note = note_of(block);
  const known = heights.get(block);
  if (known?.text === note.text) return known.height;
  const height = paper_height(note);
  heights.set(block, { text: note.text, height });
  return height;
}

/** A folded block hides its own note and those of the blocks in it. */
const has_note = (block: BlockSvg) =>
  block.get_comment_text() !== null && !block.collapsed && !block.get_collapsed_surround_parent();

/** Hangs the notes of these blocks one by one: `hang` is given what the earlier ones of the same script cover. */
function hang_in_turn(blocks: Iterable<BlockSvg>, hang: (block: BlockSvg, others: Area[]) => Area) {
  const scripts = new Map<BlockSvg, Area[]>();
  const areas = new Map<BlockSvg, Area>();
  for (const block of blocks) {
    const root = block.get_root_block();
    const others = scripts.get(root) ?? [];
    const area = hang(block, others);
    others.push(area);
    scripts.set(root, others);
    areas.set(block, area);
  }
  return areas;
}

/** What the notes of these blocks cover, by block, also while they are out of sight. */
export const get_note_areas = (blocks: BlockSvg[]): Map<BlockSvg, Area> =>
  hang_in_turn(blocks.filter(has_note), (block, others) => hanging_area(block, get_paper_height(block), others));

/** Hangs the notes of these blocks, and of no others, clear of each other. */
export const hang_notes = (blocks: BlockSvg[]) =>
  hang_in_turn(blocks.filter(has_note), (block, others) => block.drawing.get_note().hang(others));

/**
 * To be called once blocks are drawn, with the notes of their whole script: notes move when blocks or other notes do.
 * Those that are out of sight count, too, or the others would jump while one scrolls.
 */
export function hang_drawn_notes(notes: Map<BlockSvg, Area>, drawn: Set<BlockSvg>) {
  const others: Area[] = [];
  for (const [block, area] of notes) others.push(drawn.has(block) ? block.drawing.get_note().hang(others) : area);
}

/** The note that hangs from the right end of a block. */
export class BlockNote {
  readonly svg_group = svg_element('g', { class: 'blocklyBlockNote' });
  private readonly thread = svg_element('path', { 'stroke-width': 3, stroke: note_colours.YELLOW_COMMENT.head });
  private readonly paper = new NotePaper();
  private readonly block: BlockSvg;
  /** Of the paper, from the block's corner. */
  private place: Place = [0, 0];

  constructor(block: BlockSvg) {
    this.block = block;
    this.svg_group.append(this.thread, this.paper.group);
  }

  remove() {
    this.paper.close();
    this.svg_group.remove();
  }

  /** How far it hangs below the block's corner. */
  get bottom() {
    return this.place[1] + this.paper.height;
  }

  private get_area(): Area {
    const [x, y] = this.block.get_location();
    const [left, top] = [x + this.place[0], y + this.place[1]];
    return { left, top, right: left + WIDTH, bottom: top + this.paper.height };
  }

  draw() {
    this.paper.draw(note_of(this.block));
  }

  /** Beside the other notes of the script. Gives what it covers. */
  hang(others: Area[]): Area {
    const { block, paper } = this;
    const [x, y] = block.get_location();
    // While it is written on, it stays below the writing, whatever it grows into.
    const area = paper.is_written_on ? this.get_area() : hanging_area(block, paper.height, others);
    this.place = [area.left - x, area.top - y];
    const middle = SIZE.bar / 2;
    const edge = get_row_edge(block);
    const width = block.layout.arms[0]?.width ?? 0;
    // The thread keeps clear of what stands in the same row.
    const start = edge === undefined ? `M${width} ${middle}` : `M${width / 2} ${block.height}V${edge - y}`;
    const level = edge === undefined ? middle : edge - y;
    // It runs behind the notes that are nearer.
    const behind = others
      .filter(({ left, top, bottom }) => left < area.left && top < y + level && bottom > y + level)
      .sort((a, b) => a.left - b.left)
      .map(({ left, right }) => `H${left - x}M${right - x} ${level}`);
    this.thread.setAttribute('d', `${start}${behind.join('')}H${this.place[0]}`);
    paper.group.setAttribute('transform', `translate(${this.place.join(' ')})`);
    return area;
  }

  edit() {
    const { block } = this;
    // Else the Backspace that follows the writing takes the block away.
    block.workspace.select(null);
    bring_into_view(block.workspace, this.get_area());
    const store = (text: string) => {
      if (!block.disposed && block.get_comment_text() !== null) block.set_comment_text(text);
    };
    this.paper.write(
      () => note_of(block),
      store,
      () => block.workspace.request_draw(),
    );
  }
}
