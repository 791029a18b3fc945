import type { WorkspaceSvg } from './workspace_svg.ts';

/** How far (px) a finger may tremble. */
const STEADY = 8;

/**
 * A finger that goes up or down on an element scrolls the workspace, unless something there has a use for it, as for a
 * row in the hand.
 */
export function listen_to_swipes(workspace: WorkspaceSvg, area: HTMLElement) {
  let start = { x: 0, y: 0, scroll: 0 };
  /** The first px of the way decide, and of two fingers neither scrolls. */
  let is_swipe: boolean | undefined;
  area.addEventListener('touchstart', ({ touches: [finger, other] }) => {
    if (finger) start = { x: finger.clientX, y: finger.clientY, scroll: workspace.scroll_xy.y };
    is_swipe = other ? false : undefined;
  });
  area.addEventListener('touchmove', (event) => {
    const [finger] = event.touches;
    if (!finger) return;
    const [dx, dy] = [finger.clientX - start.x, finger.clientY - start.y];
    if (Math.hypot(dx, dy) > STEADY) is_swipe ??= !event.defaultPrevented && Math.abs(dy) > Math.abs(dx);
    if (is_swipe) workspace.scroll_within_content(0, start.scroll + dy);
  });
}
