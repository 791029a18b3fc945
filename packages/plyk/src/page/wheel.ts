import { widget_div } from './widget_div.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

const LINE = 20;
/** Px of the wheel that are one step of the zoom. A touchpad sends them one by one, a mouse many at once. */
const ZOOM_STEP = 18;

/** The wheel scrolls, with Shift sideways. With Ctrl, as which browsers report two fingers on a touchpad, it zooms. */
export function listen_to_wheel(workspace: WorkspaceSvg, area: GlobalEventHandlers) {
  area.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      widget_div.hide();
      const px = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? LINE : 1;
      if (event.ctrlKey) {
        const steps = Math.max(-1, Math.min(1, (-event.deltaY * px) / ZOOM_STEP));
        workspace.zoom_by(steps, workspace.to_view(event.clientX, event.clientY));
        return;
      }
      const [across, down] = event.shiftKey && !event.deltaX ? [event.deltaY, 0] : [event.deltaX, event.deltaY];
      const { x, y } = workspace.scroll_xy;
      workspace.scroll_within_content(x - across * px, y - down * px);
    },
    { passive: false },
  );
}
