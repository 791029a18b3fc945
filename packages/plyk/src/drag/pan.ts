/*
 * Scrolls a workspace along with the pointer, marking its injection div with a class from the
 * start until drop or cancel.
 */
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import type { Drag } from './gesture.ts';

/** The workspace follows the hand. */
export function make_pan(workspace: WorkspaceSvg, start_x: number, start_y: number): Drag {
  const from = workspace.scroll_xy;
  const { classList } = workspace.injection_div;
  classList.add('blocklyDragging');
  const end = () => classList.remove('blocklyDragging');
  return {
    // Reckoned from the start: scroll 10 taken at x 100 becomes 35 at x 125.
    move: (x, y) => workspace.scroll_within_content(from.x + x - start_x, from.y + y - start_y),
    drop: end,
    cancel: end,
  };
}
