/**
 * Keeps in the page exactly the blocks that can be seen, and a little more. What a frame costs therefore depends on the
 * size of the window, not on the size of the project: browsers lay out and paint every element they are given.
 *
 * A block's group hangs in the group of the nearest block above or around it that is in the page, so that long scripts
 * nest no deeper than what is in view. The first block of a stack always keeps its group: marks of a whole stack
 * (running, hidden) are set on it.
 */
import { stack_height } from './block_layout.ts';
import { prefers_stillness, svg_element } from './svg.ts';
import type { BlockSvg } from './view.ts';

export type Area = { left: number; top: number; right: number; bottom: number };

/** Drawn beyond the edges of the view, in workspace units. */
const MARGIN = 240;
/** After so much scrolling the next blocks are drawn: often, so that no single frame has much to do. */
const STEP = 80;
/** What is in the page stays there within this distance: taking a script's head away moves all the rest of it. */
const KEPT = 1200;

const EVERYWHERE: Area = {
  left: Number.NEGATIVE_INFINITY,
  top: Number.NEGATIVE_INFINITY,
  right: Number.POSITIVE_INFINITY,
  bottom: Number.POSITIVE_INFINITY,
};

const NOWHERE: Area = { left: 0, top: 0, right: 0, bottom: 0 };

type Stack = { root: BlockSvg; x: number; y: number; area: Area };

/** A group that others are hung into, and where it is. */
type Holder = { group: SVGGElement; x: number; y: number };

/** A stack that is being dragged stands on a layer of its own, `shift` away from where it was taken. */
export type LiftedStack = { root: BlockSvg; layer: SVGGElement; shift: [number, number] };

const grown = (area: Area, by: number): Area => ({
  left: area.left - by,
  top: area.top - by,
  right: area.right + by,
  bottom: area.bottom + by,
});

const shifted = (area: Area, [x, y]: [number, number]): Area => ({
  left: area.left + x,
  top: area.top + y,
  right: area.right + x,
  bottom: area.bottom + y,
});

const joined = (a: Area, b: Area): Area => ({
  left: Math.min(a.left, b.left),
  top: Math.min(a.top, b.top),
  right: Math.max(a.right, b.right),
  bottom: Math.max(a.bottom, b.bottom),
});

const overlap = (a: Area, b: Area) => a.left < b.right && a.right > b.left && a.top < b.bottom && a.bottom > b.top;

const contains = (outer: Area, inner: Area) =>
  outer.left <= inner.left && outer.right >= inner.right && outer.top <= inner.top && outer.bottom >= inner.bottom;

export class BlockCanvas {
  readonly svg_group = svg_element('g', { class: 'blocklyBlockCanvas' });
  private readonly list_top_blocks: () => BlockSvg[];
  private stacks: Stack[] | undefined;
  private drawn = new Set<BlockSvg>();
  /** What was in the page before the current drawing. */
  private before = new Set<BlockSvg>();
  /** What the last drawing covers; undefined when something changed since. */
  private covered: Area | undefined;
  private lifted: LiftedStack | undefined;
  private lifted_covered: [number, number] = [0, 0];
  /** Milliseconds that changes of place take; 0 moves at once. */
  private motion = 0;

  constructor(list_top_blocks: () => BlockSvg[]) {
    this.list_top_blocks = list_top_blocks;
  }

  /** Something on the blocks changed. */
  invalidate() {
    this.stacks = undefined;
    this.covered = undefined;
  }

  get_stacks(): Stack[] {
    this.stacks ??= this.list_top_blocks().map((root) => {
      const [x, y] = root.get_location();
      let reach = 0;
      for (let block: BlockSvg | null = root; block; block = block.get_next_block() as BlockSvg | null) {
        reach = Math.max(reach, block.layout.reach);
      }
      // A hat's head stands out at the left and above.
      return { root, x, y, area: { left: x - 24, top: y - 6, right: x + reach, bottom: y + stack_height(root) } };
    });
    return this.stacks;
  }

  /** The box round all blocks that lie on the workspace and what else lies there. */
  get_content_area(others: Area[]): Area {
    const blocks = this.get_stacks().flatMap(({ root, area }) => (root === this.lifted?.root ? [] : area));
    const [first = NOWHERE, ...rest] = [...blocks, ...others];
    return rest.reduce(joined, first);
  }

  /** Lets the next drawing move things to their new places instead of putting them there. */
  move_softly(milliseconds: number) {
    this.motion = prefers_stillness() ? 0 : milliseconds;
  }

  lift(lifted: LiftedStack | undefined) {
    if (lifted?.root !== this.lifted?.root) this.covered = undefined;
    this.lifted = lifted;
  }

  /** Draws what `view` shows, in workspace units. */
  update(view: Area) {
    const { lifted } = this;
    const moved = lifted
      ? Math.hypot(lifted.shift[0] - this.lifted_covered[0], lifted.shift[1] - this.lifted_covered[1])
      : 0;
    if (this.covered && contains(this.covered, view) && moved < STEP) return;
    const area = grown(view, MARGIN);
    this.before = this.drawn;
    this.drawn = new Set();
    for (const { root, x, y, area: place } of this.get_stacks()) {
      if (root === lifted?.root) {
        this.lifted_covered = [...lifted.shift];
        const holder = { group: lifted.layer, x, y };
        this.draw_stack(root, x, y, holder, shifted(area, [-lifted.shift[0], -lifted.shift[1]]), false);
      } else if (overlap(place, area)) {
        this.draw_stack(root, x, y, { group: this.svg_group, x: 0, y: 0 }, area, false);
      }
    }
    for (const block of this.before) {
      if (!this.drawn.has(block)) block.svg_group.remove();
    }
    this.covered = grown(view, STEP);
    this.motion = 0;
  }

  /** Puts a block with all that hangs on it into its group, seen or not. */
  draw_whole(block: BlockSvg) {
    const [x, y] = block.get_location();
    this.draw_stack(block, x, y, undefined, EVERYWHERE, block.is_in_disabled());
  }

  forget(block: BlockSvg) {
    this.drawn.delete(block);
    this.before.delete(block);
  }

  private draw_stack(first: BlockSvg, x: number, y: number, parent: Holder | undefined, area: Area, disabled: boolean) {
    let holder = parent;
    let top = y;
    for (let block: BlockSvg | null = first; block && top < area.bottom; ) {
      const { layout } = block;
      const above = area.top - top - layout.height;
      if (above < 0 || !block.get_parent_connection() || (above < KEPT && this.before.has(block))) {
        if (holder) block.drawing.place_in(holder.group, x - holder.x, top - holder.y, this.motion);
        holder = { group: block.svg_group, x, y: top };
        this.drawn.add(block);
        this.draw_block(block, holder, area, disabled || block.disabled);
      }
      top += layout.height + block.get_landing_gap(block.next_connection);
      block = block.get_next_block() as BlockSvg | null;
    }
  }

  private draw_block(block: BlockSvg, holder: Holder, area: Area, disabled: boolean) {
    block.drawing.draw(disabled, this.motion);
    for (const { connection, x, y } of block.layout.sockets) {
      const child = connection.targetBlock() as BlockSvg | null;
      if (child) {
        const top = holder.y + y + block.get_landing_gap(connection);
        this.draw_stack(child, holder.x + x, top, holder, area, disabled);
      }
    }
  }
}
