import { SIZE } from '../drawing/shapes.ts';
import { svg_element } from '../drawing/svg.ts';
import { note_colours } from '../drawing/theme.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { bring_into_view } from './bring_into_view.ts';
import { HEAD_HEIGHT, NotePaper } from './note_paper.ts';

const WIDTH = 140;
const HEIGHT = 80;
const THREAD = 20;

/** The note that hangs from the right end of a block. */
export class BlockNote {
  readonly svg_group = svg_element('g', { class: 'blocklyBlockNote' });
  private readonly thread = svg_element('path', { 'stroke-width': 3, stroke: note_colours.YELLOW_COMMENT.head });
  private readonly paper = new NotePaper();
  private readonly block: BlockSvg;
  /** Of the paper, from the block's corner. */
  private place: [number, number] = [0, 0];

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

  /** It hangs clear of the blocks below, and moves when these do. */
  hang() {
    const { block, paper } = this;
    let reach = 0;
    let y = 0;
    for (let at: BlockSvg | null = block; at && y < paper.height; at = at.get_next_block()) {
      reach = Math.max(reach, at.layout.reach);
      y += at.height;
    }
    const middle = SIZE.bar / 2;
    this.thread.setAttribute('d', `M${block.layout.arms[0]?.width ?? 0} ${middle}H${reach + THREAD}`);
    this.place = [reach + THREAD, middle - HEAD_HEIGHT + 4];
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
