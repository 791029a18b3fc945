import { SIZE } from '../shapes.ts';
import { svg_element } from '../svg.ts';
import { note_colours } from '../theme.ts';
import type { BlockSvg } from '../view.ts';
import { draw_paper, HEAD_HEIGHT, write_on_paper } from './note_paper.ts';

const WIDTH = 140;
const HEIGHT = 80;
const THREAD = 20;

/** The note that hangs from the right end of a block. */
export class BlockNote {
  readonly svg_group = svg_element('g', { class: 'blocklyBlockNote' });
  private readonly paper = svg_element('g');
  private readonly block: BlockSvg;

  constructor(block: BlockSvg) {
    this.block = block;
    this.paper.addEventListener('pointerdown', (event) => {
      event.stopPropagation();
      block.workspace.gesture.start(event, { start: () => undefined, click: () => this.edit() });
    });
  }

  draw() {
    const { block, svg_group, paper } = this;
    const height = draw_paper(paper, {
      text: block.get_comment_text() ?? '',
      theme: 'YELLOW_COMMENT',
      width: WIDTH,
      height: HEIGHT,
    });
    // It hangs clear of the blocks below.
    let reach = 0;
    let y = 0;
    for (let at: BlockSvg | null = block; at && y < height; at = at.get_next_block() as BlockSvg | null) {
      reach = Math.max(reach, at.layout.reach);
      y += at.height;
    }
    const middle = SIZE.bar / 2;
    const thread = { d: `M${block.layout.arms[0]?.width ?? 0} ${middle}H${reach + THREAD}`, 'stroke-width': 3 };
    svg_group.replaceChildren(svg_element('path', { ...thread, stroke: note_colours.YELLOW_COMMENT.head }), paper);
    paper.setAttribute('transform', `translate(${reach + THREAD} ${middle - HEAD_HEIGHT + 4})`);
  }

  edit() {
    const { block } = this;
    write_on_paper(this.paper, block.get_comment_text() ?? '', (text) => {
      if (!block.disposed && block.get_comment_text() !== null) block.set_comment_text(text);
    });
  }
}
