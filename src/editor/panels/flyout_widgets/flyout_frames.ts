import { SVG_NAMESPACE } from '#app/utils/svg.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import type { FlyoutWidget, WorkspaceSvg } from '#plyk';

/** A place for a panel of the page inside the drawing of the flyout. The engine moves it, the panel in it stays. */
type FlyoutFrame = { svg_group: SVGForeignObjectElement; body: HTMLDivElement };

const frames = new Map<string, FlyoutFrame>();

/** The one frame of that name. */
export function get_flyout_frame(id: string): FlyoutFrame {
  const known = frames.get(id);
  if (known) return known;
  const svg_group = document.createElementNS(SVG_NAMESPACE, 'foreignObject');
  svg_group.style.overflow = 'visible';
  const body = document.createElement('div');
  body.id = id;
  body.style.width = 'max-content';
  svg_group.append(body);
  // The flyout takes presses for itself, to scroll or to pick up blocks.
  svg_group.addEventListener('pointerdown', (event) => event.stopPropagation());
  new ResizeObserver(() => {
    const has_room = svg_group.height.baseVal.value === body.offsetHeight;
    if (body.offsetHeight && !has_room) refresh_toolbox_selection();
  }).observe(body);
  const frame = { svg_group, body };
  frames.set(id, frame);
  return frame;
}

/** The engine asks for it whenever it lays the flyout out, and gives it as much room as it takes. */
function make_widget(id: string, flyout_scale: number): FlyoutWidget {
  const { svg_group, body } = get_flyout_frame(id);
  // The flyout is drawn smaller than the page; the panel keeps its size.
  svg_group.setAttribute('transform', `scale(${1 / flyout_scale})`);
  return {
    svg_group,
    update_callback: (size) => {
      svg_group.setAttribute('width', String(body.offsetWidth));
      svg_group.setAttribute('height', String(body.offsetHeight));
      size.width = body.offsetWidth / flyout_scale;
      size.height = body.offsetHeight / flyout_scale;
    },
  };
}

/** Each new workspace has a flyout of its own. */
export function register_flyout_widgets(workspace: WorkspaceSvg, ids: string[]) {
  const scale = workspace.get_toolbox()?.flyout.get_scale() ?? 1;
  for (const id of ids) workspace.register_flyout_button(id, () => make_widget(id, scale));
}
