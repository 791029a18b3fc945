import { widget_div } from './widget_div.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

const LINE = 20;

/** The wheel scrolls the workspace, with Shift sideways. */
export function listen_to_wheel(workspace: WorkspaceSvg) {
  workspace.svg_root.addEventListener(
    'wheel',
    (event) => {
      if (scrolls_itself(event.target as Element)) return;
      event.preventDefault();
      widget_div.hide();
      const px = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE : 1;
      const [across, down] = event.shiftKey && !event.deltaX ? [event.deltaY, 0] : [event.deltaX, event.deltaY];
      const { x, y } = workspace.scroll_xy;
      workspace.scroll_within_content(x - across * px, y - down * px);
    },
    { passive: false },
  );
}

/** Whether an element is in a scrolling part of a panel in the flyout. */
function scrolls_itself(element: Element) {
  const panel = element.closest('.blocklyFlyoutWidget');
  for (let at: Element | null = element; panel && at && at !== panel; at = at.parentElement) {
    if (at.scrollHeight > at.clientHeight && /auto|scroll/.test(getComputedStyle(at).overflowY)) return true;
  }
  return false;
}
