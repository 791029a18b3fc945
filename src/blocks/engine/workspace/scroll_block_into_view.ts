import { Plyk } from '#plyk';

type Placement = {
  /** Which point of the view: a part of its size, or px from its corner. */
  type: 'percent' | 'px';
  offset: { x: number; y: number };
  /** Which point of the block comes to stand there. */
  origin: 'center' | 'corner';
};

const IN_THE_MIDDLE: Placement = { type: 'percent', offset: { x: 0.5, y: 0.5 }, origin: 'center' };

export function scroll_block_into_view(block_id: string, { type, offset, origin }: Placement = IN_THE_MIDDLE) {
  const workspace = Plyk.mainWorkspace;
  const block = workspace?.get_block_by_id(block_id);
  if (!workspace || !block) return;
  const scale = workspace.get_scale();
  const { viewWidth, viewHeight } = workspace.get_metrics();
  const [part_x, part_y] = type === 'percent' ? [viewWidth, viewHeight] : [1, 1];
  const [x, y] = block.get_location();
  const [width, height] = origin === 'center' ? [block.width / 2, block.height / 2] : [0, 0];
  // Its script may lie under another one.
  const { svg_group } = block.get_root_block();
  svg_group.parentNode?.append(svg_group);
  workspace.scroll_to(offset.x * part_x - (x + width) * scale, offset.y * part_y - (y + height) * scale);
}
