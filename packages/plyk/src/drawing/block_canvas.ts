/**
 * Keeps in the page exactly the blocks that can be seen, and a little more. What a frame costs therefore depends on the
 * size of the window, not on the size of the project: browsers lay out and paint every element they are given.
 *
 * A block's group hangs in the group of the nearest block above or around it that is in the page, so that long scripts
 * nest no deeper than what is in view. The first block of a stack always keeps its group: marks of a whole stack
 * (running, hidden) are set on it.
 */
import { BlockVisibility } from '../interfaces.ts';
import { get_note_areas, hang_drawn_notes } from '../notes/block_note.ts';
import { type Area, contains, EVERYWHERE, grown, joined, NOWHERE, overlap, shifted } from './area.ts';
import { stack_height, stack_reach } from './block_layout.ts';
import { prefers_stillness, svg_element } from './svg.ts';
import type { BlockSvg } from './view.ts';

/** Drawn beyond the edges of the view, in workspace units. */
const MARGIN = 240;
/** After so much scrolling the next blocks are drawn: often, so that no single frame has much to do. */
const STEP = 80;
/** What is in the page stays there within this distance: taking a script's head away moves all the rest of it. */
const KEPT = 1200;

/** More blocks than this have no room side by side: of a heap those below stay hidden, and are not drawn. */
const MOST_DRAWN = 6000;
/** So many blocks of one stack can be in view. */
const MOST_OF_STACK = 300;

/** `notes` hang from its blocks, and `whole` covers them, too. */
export type Stack = {
  root: BlockSvg;
  x: number;
  y: number;
  area: Area;
  notes: Map<BlockSvg, Area>;
  whole: Area;
  size: number;
};

/** A group that others are hung into, and where it is. */
type Holder = { group: SVGGElement; x: number; y: number };

/** A stack that is being dragged stands on a layer of its own, `shift` away from where it was taken. */
type LiftedStack = { root: BlockSvg; layer: SVGGElement; shift: [number, number] };

/** A block with all below it. */
export function measure_stack(root: BlockSvg): Stack {
  const [x, y] = root.get_location();
  // A hat's head stands out at the left and above.
  const area = { left: x - 24, top: y - 6, right: x + stack_reach(root), bottom: y + stack_height(root) };
  const blocks = root.get_descendants();
  const notes = get_note_areas(blocks);
  return { root, x, y, area, notes, whole: [...notes.values()].reduce(joined, area), size: blocks.length };
}

/** Those on top, as far as there is room for them side by side, and the one in the hand. */
function top_of_heap(stacks: Stack[], in_hand?: BlockSvg) {
  let room = MOST_DRAWN;
  const hidden = stacks.findLastIndex(({ size }) => {
    room -= Math.min(size, MOST_OF_STACK);
    return room < 0;
  });
  return stacks.filter(({ root }, index) => index > hidden || root === in_hand);
}

/** The blocks and whatever they hang on, up to the first block of each stack. */
function with_all_above(blocks: Iterable<BlockSvg>) {
  const found = new Set<BlockSvg>();
  for (const block of blocks) {
    for (let at: BlockSvg | null = block; at && !found.has(at); at = at.parent_block) found.add(at);
  }
  return found;
}

export class BlockCanvas {
  readonly svg_group = svg_element('g', { class: 'blocklyBlockCanvas' });
  private readonly list_top_blocks: () => BlockSvg[];
  /** The stacks as last measured, and the blocks that changed since. */
  private stacks: Stack[] = [];
  private readonly changed = new Set<BlockSvg>();
  private is_measured = false;
  /** The box round the stacks that lie on the workspace; undefined when it has to be measured again. */
  private box: Area | undefined;
  private drawn = new Set<BlockSvg>();
  /** What was in the page before the current drawing. */
  private before = new Set<BlockSvg>();
  /** Those from which a note hangs into the view, and the blocks around them. */
  private noted = new Set<BlockSvg>();
  /** What the last drawing covers; undefined when something changed since. */
  private covered: Area | undefined;
  private lifted: LiftedStack | undefined;
  private lifted_covered: [number, number] = [0, 0];
  /** Milliseconds that changes of place take; 0 moves at once. */
  private motion = 0;

  constructor(list_top_blocks: () => BlockSvg[]) {
    this.list_top_blocks = list_top_blocks;
  }

  /** A block changed, or which stacks are to be shown. */
  invalidate(block?: BlockSvg) {
    if (block) this.changed.add(block);
    this.is_measured = false;
    this.covered = undefined;
  }

  /** Measures only the stacks in which something changed. */
  get_stacks(): Stack[] {
    if (this.is_measured) return this.stacks;
    const changed = with_all_above(this.changed);
    const known = new Map(this.stacks.map((stack) => [stack.root, stack]));
    this.stacks = this.list_top_blocks().map((root) => (!changed.has(root) && known.get(root)) || measure_stack(root));
    this.changed.clear();
    this.is_measured = true;
    this.box = undefined;
    return this.stacks;
  }

  /** The box round all blocks that are seen on the workspace, with their notes, and what else lies there. */
  get_content_area(others: Area[]): Area {
    const stacks = this.get_stacks();
    this.box ??= stacks
      .filter(({ root }) => root !== this.lifted?.root && root.get_visibility() !== BlockVisibility.HIDDEN)
      .reduce<Area | undefined>((box, { whole }) => (box ? joined(box, whole) : whole), undefined);
    const [first = NOWHERE, ...rest] = this.box ? [this.box, ...others] : others;
    return rest.reduce(joined, first);
  }

  /** Lets the next drawing move things to their new places instead of putting them there. */
  move_softly(milliseconds: number) {
    this.motion = prefers_stillness() ? 0 : milliseconds;
  }

  lift(lifted: LiftedStack | undefined) {
    if (lifted?.root !== this.lifted?.root) {
      this.covered = undefined;
      this.box = undefined;
    }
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
    this.noted = new Set();
    const shown = this.get_stacks().filter((stack) => stack.root === lifted?.root || overlap(stack.whole, area));
    for (const { root, x, y, notes } of view === EVERYWHERE ? shown : top_of_heap(shown, lifted?.root)) {
      if (root === lifted?.root) {
        this.lifted_covered = [...lifted.shift];
        const holder = { group: lifted.layer, x, y };
        const seen = shifted(area, [-lifted.shift[0], -lifted.shift[1]]);
        this.find_noted(notes, seen);
        this.draw_stack(root, x, y, holder, seen, false);
      } else {
        this.find_noted(notes, area);
        this.draw_stack(root, x, y, { group: this.svg_group, x: 0, y: 0 }, area, false);
      }
      hang_drawn_notes(notes, this.drawn);
    }
    for (const block of this.before) {
      if (!this.drawn.has(block)) block.svg_group.remove();
    }
    this.covered = grown(view, STEP);
    this.motion = 0;
  }

  /** Draws every stack, seen or not, until the next drawing. */
  draw_all() {
    this.update(EVERYWHERE);
    this.covered = undefined;
  }

  /** Puts a block with all that hangs on it into its group, seen or not. */
  draw_whole(block: BlockSvg) {
    const [x, y] = block.get_location();
    this.draw_stack(block, x, y, undefined, EVERYWHERE, block.is_in_disabled());
    hang_drawn_notes(get_note_areas(block.get_root_block().get_descendants()), this.drawn);
  }

  forget(block: BlockSvg) {
    this.drawn.delete(block);
    this.before.delete(block);
  }

  private find_noted(notes: Map<BlockSvg, Area>, area: Area) {
    for (const [noted, note] of notes) {
      if (!overlap(note, area)) continue;
      for (let block: BlockSvg | null = noted; block; block = block.get_surround_parent()) this.noted.add(block);
    }
  }

  private draw_stack(
    first: BlockSvg,
    left: number,
    y: number,
    parent: Holder | undefined,
    area: Area,
    disabled: boolean,
  ) {
    let holder = parent;
    let x = left;
    let top = y;
    for (let block: BlockSvg | null = first; block && top < area.bottom; ) {
      const { layout } = block;
      const above = area.top - top - layout.height;
      const is_kept = above < KEPT && this.before.has(block);
      if (above < 0 || is_kept || this.noted.has(block) || !block.get_parent_connection()) {
        if (holder) block.drawing.place_in(holder.group, x - holder.x, top - holder.y, this.motion);
        holder = { group: block.svg_group, x, y: top };
        this.drawn.add(block);
        this.draw_block(block, holder, area, disabled || block.disabled);
      }
      const gap = block.get_landing_gap(block.next_connection);
      x += gap.indent;
      top += layout.height + gap.above;
      block = block.get_next_block();
    }
  }

  private draw_block(block: BlockSvg, holder: Holder, area: Area, disabled: boolean) {
    block.drawing.draw(disabled, this.motion);
    for (const { connection, x, y } of block.layout.sockets) {
      const child = connection.targetBlock() as BlockSvg | null;
      if (child) {
        const { above, indent } = block.get_landing_gap(connection);
        this.draw_stack(child, holder.x + x + indent, holder.y + y + above, holder, area, disabled);
      }
    }
  }
}
