import type { WorkspaceSvg } from './workspace_svg.ts';

const THICKNESS = 14;
const SHORTEST = 40;

type Axis = {
  bar: HTMLDivElement;
  /** Names of the measures along this direction. */
  view: 'viewWidth' | 'viewHeight';
  start: 'contentLeft' | 'contentTop';
  length: 'contentWidth' | 'contentHeight';
  offset: 'x' | 'y';
  pointer: 'clientX' | 'clientY';
};

/** The bars at the right and lower edge. They show where the view is and can be dragged. */
export class Scrollbars {
  private readonly workspace: WorkspaceSvg;
  private readonly axes: [Axis, Axis];

  constructor(workspace: WorkspaceSvg, parent: HTMLElement) {
    this.workspace = workspace;
    const bar = (edge: string) => {
      const element = document.createElement('div');
      element.className = 'blocklyScrollbar';
      element.style.cssText = edge;
      parent.append(element);
      return element;
    };
    this.axes = [
      {
        bar: bar(`bottom: 0; height: ${THICKNESS}px`),
        view: 'viewWidth',
        start: 'contentLeft',
        length: 'contentWidth',
        offset: 'x',
        pointer: 'clientX',
      },
      {
        bar: bar(`right: 0; width: ${THICKNESS}px`),
        view: 'viewHeight',
        start: 'contentTop',
        length: 'contentHeight',
        offset: 'y',
        pointer: 'clientY',
      },
    ];
    for (const axis of this.axes) axis.bar.addEventListener('pointerdown', (event) => this.drag(axis, event));
  }

  /** Shows the part of the content that begins at (x, y), in px from the content's corner. */
  set(x: number, y: number) {
    const { contentLeft, contentTop } = this.workspace.get_metrics();
    this.workspace.scroll_to(-x - contentLeft, -y - contentTop);
  }

  /** Brings the bars in line with the view. */
  update() {
    const metrics = this.workspace.get_metrics();
    const scroll = this.workspace.scroll_xy;
    const { left, top } = this.workspace.get_view();
    for (const axis of this.axes) {
      const view = metrics[axis.view];
      const room = view - THICKNESS;
      const length = Math.max(SHORTEST, (room * view) / metrics[axis.length]);
      const travel = metrics[axis.length] - view;
      const part = travel > 0 ? (-scroll[axis.offset] - metrics[axis.start]) / travel : 0;
      const place = Math.min(1, Math.max(0, part)) * (room - length);
      const { style } = axis.bar;
      if (axis.offset === 'x') {
        style.width = `${length}px`;
        style.transform = `translateX(${left + place}px)`;
        style.left = '0';
      } else {
        style.height = `${length}px`;
        style.transform = `translateY(${top + place}px)`;
        style.top = '0';
      }
    }
  }

  private drag(axis: Axis, start: PointerEvent) {
    start.preventDefault();
    start.stopPropagation();
    const { bar } = axis;
    const { [axis.view]: view, [axis.length]: length } = this.workspace.get_metrics();
    const from = this.workspace.scroll_xy;
    const room = view - THICKNESS;
    const ratio = (length - view) / (room - Math.max(SHORTEST, (room * view) / length));
    const move = (event: PointerEvent) => {
      const moved = (event[axis.pointer] - start[axis.pointer]) * ratio;
      this.workspace.scroll_within_content(
        axis.offset === 'x' ? from.x - moved : from.x,
        axis.offset === 'y' ? from.y - moved : from.y,
      );
    };
    bar.setPointerCapture(start.pointerId);
    bar.classList.add('blocklyHeld');
    bar.addEventListener('pointermove', move);
    bar.addEventListener(
      'lostpointercapture',
      () => {
        bar.removeEventListener('pointermove', move);
        bar.classList.remove('blocklyHeld');
      },
      { once: true },
    );
  }
}
