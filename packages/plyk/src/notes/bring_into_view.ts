import { type Area, grown } from '../drawing/area.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';

/** Kept free round it, in workspace units. */
const MARGIN = 16;
/** Px that an editor's tools cover at the right and lower edge of the view. */
const TOOLS = 64;

/** Scrolls as little as it takes to show a part of the workspace, clear of the tools; of what is too large, the beginning. */
export function bring_into_view(workspace: WorkspaceSvg, part: Area) {
  const view = grown(workspace.get_view_area(), -MARGIN);
  const scale = workspace.get_scale();
  const { x, y } = workspace.scroll_xy;
  const dx = get_shift(part.left, part.right, view.left, view.right - TOOLS / scale);
  const dy = get_shift(part.top, part.bottom, view.top, view.bottom - TOOLS / scale);
  workspace.scroll_to(x + dx * scale, y + dy * scale);
}

function get_shift(start: number, end: number, view_start: number, view_end: number) {
  return Math.max(Math.min(0, view_end - end), view_start - start);
}
