import { type Area, shifted } from '../drawing/area.ts';
import { reach_between } from '../drawing/block_layout.ts';
import { SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { note_colours } from '../drawing/theme.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { bring_into_view } from './bring_into_view.ts';
import { HEAD_HEIGHT, NotePaper } from './note_paper.ts';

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

/** Clear of the blocks beside and below, from the block's corner. */
function hanging_place(block: BlockSvg, height: number): Place {
  const middle = SIZE.bar / 2;
  const [x, y] = block.get_location();
  const root = block.get_root_block();
  const reach = reach_between(root, root.get_location(), y, y + middle + height) - x;
  return [reach + THREAD, middle - HEAD_HEIGHT + 4];
}

/** What the notes of these blocks cover, also while they are out of sight. */
export const get_note_areas = (blocks: BlockSvg[]): Area[] =>
  blocks
    .filter((block) => block.get_comment_text() !== null && !block.collapsed)
    .map((block) => {
      const area = { left: 0, top: 0, right: WIDTH, bottom: HEIGHT };
      return shifted(shifted(area, hanging_place(block, HEIGHT)), block.get_location());
    });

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

  private get_note() {
    return { text: this.block.get_comment_text() ?? '', theme: 'YELLOW_COMMENT', width: WIDTH, height: HEIGHT };
  }

  /** How far it hangs below the block's corner. */
  get bottom() {
    return this.place[1] + this.paper.height;
  }

  draw() {
    this.paper.draw(this.get_note());
    this.hang();
  }

  /** It moves when the blocks beside and below do. */
  hang() {
    const { block, paper } = this;
    this.place = hanging_place(block, paper.height);
    const middle = SIZE.bar / 2;
    const y = block.get_location()[1];
    const edge = get_row_edge(block);
    const width = block.layout.arms[0]?.width ?? 0;
    // The thread keeps clear of what stands in the same row.
    const start = edge === undefined ? `M${width} ${middle}` : `M${width / 2} ${block.height}V${edge - y}`;
    this.thread.setAttribute('d', `${start}H${this.place[0]}`);
    paper.group.setAttribute('transform', `translate(${this.place.join(' ')})`);
  }

  edit() {
    const { block, place, paper } = this;
    const [x, y] = block.get_location();
    const [left, top] = [x + place[0], y + place[1]];
    bring_into_view(block.workspace, { left, top, right: left + WIDTH, bottom: top + paper.height });
    paper.write(this.get_note(), (text) => {
      if (!block.disposed && block.get_comment_text() !== null) block.set_comment_text(text);
    });
  }
}
