import type { BlockSvg } from '../drawing/view.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { json } from '../stored/json.ts';
import { BlockDrag } from './block_drag.ts';
import type { Press } from './gesture.ts';
import { make_pan } from './pan.ts';

/**
 * A press on a block of the flyout. Once it moves, a copy of the block is dragged into the workspace, under the same
 * point of the pointer; `click` is what the press means otherwise. A finger that goes up or down scrolls the flyout.
 */
export function press_flyout_block(
  workspace: WorkspaceSvg,
  block: BlockSvg,
  { pointerType }: PointerEvent,
  click: () => void,
): Press {
  const flyout = block.workspace;
  const place = block.get_location();
  // The flyout may be filled anew before the pointer moves, as when a sound has been added.
  const data = json.block_to_json(block);
  const { viewHeight, contentHeight } = flyout.get_metrics();
  const can_scroll = pointerType === 'touch' && contentHeight > viewHeight;
  return {
    start: (x, y, [dx, dy]) => {
      if (can_scroll && Math.abs(dy) > 1.5 * Math.abs(dx)) return make_pan(flyout, x, y);
      const at = flyout.from_page(x, y);
      const grip: [number, number] = [at[0] - place[0], at[1] - place[1]];
      return new BlockDrag(workspace, () => copy_into(workspace, data, x, y, grip), { x, y, from_flyout: true });
    },
    click: () => {
      if (!block.disposed) click();
    },
  };
}

/** A copy with ids of its own, its corner `grip` away from a point of the page. */
function copy_into(workspace: WorkspaceSvg, taken: BlockDataJson, x: number, y: number, grip: [number, number]) {
  const data = json.reset_element_ids(taken);
  json.json_to_workspace(data, workspace);
  const copy = workspace.get_block_by_id(Object.keys(data.blocks)[0] ?? '') as BlockSvg;
  const at = workspace.from_page(x, y);
  copy.move_to(at[0] - grip[0], at[1] - grip[1]);
  return copy;
}
