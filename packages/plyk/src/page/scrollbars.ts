import type { WorkspaceSvg } from './workspace_svg.ts';

const THICKNESS = 14;
const SHORTEST = 40;

/** What the two directions call the same things. */
const directions = {
  across: {
    view: 'viewWidth',
    content: 'contentWidth',
    content_start: 'contentLeft',
    scroll: 'x',
    pointer: 'clientX',
    start: 'left',
    size: 'width',
    edge: 'bottom',
    thickness: 'height',
  },
  down: {
    view: 'viewHeight',
    content: 'contentHeight',
    content_start: 'contentTop',
    scroll: 'y',
    pointer: 'clientY',
    start: 'top',
    size: 'height',
    edge: 'right',
    thickness: 'width',
  },
} as const;
type Direction = (typeof directions)[keyof typeof directions];

/** The bars at the right and lower edge. They show where the view is; one that is pressed or dragged moves it. */
export class Scrollbars {
  private readonly workspace: WorkspaceSvg;
  private readonly bars: Scrollbar[];

  constructor(workspace: WorkspaceSvg) {
    this.workspace = workspace;
    this.bars = Object.values(directions).map((direction) => new Scrollbar(workspace, direction));
  }

  /** Shows the part of the content that begins at (x, y), in px from the content's corner. */
  set(x: number, y: number) {
    const { contentLeft, contentTop } = this.workspace.get_metrics();
    this.workspace.scroll_to(-x - contentLeft, -y - contentTop);
  }

  /** Brings the bars in line with the view. */
  update() {
    for (const bar of this.bars) bar.update();
  }
}

class Scrollbar {
  private readonly workspace: WorkspaceSvg;
  private readonly direction: Direction;
  private readonly track = document.createElement('div');
  private readonly bar = document.createElement('div');

  constructor(workspace: WorkspaceSvg, direction: Direction) {
    this.workspace = workspace;
    this.direction = direction;
    const { track, bar } = this;
    track.className = 'blocklyScrollbar';
    track.style[direction.edge] = '0';
    track.style[direction.thickness] = `${THICKNESS}px`;
    track.append(bar);
    workspace.injection_div.append(track);
    track.addEventListener('pointerdown', (event) => this.press(event));
    track.addEventListener('wheel', (event) => workspace.svg_root.dispatchEvent(new WheelEvent('wheel', event)));
  }

  /** The bar in its track: its length, how far it can go, and how many px of the content each of its px stands for. */
  private measure() {
    const { view, content, content_start } = this.direction;
    const metrics = this.workspace.get_metrics();
    const room = metrics[view] - THICKNESS;
    const length = Math.max(SHORTEST, (room * metrics[view]) / metrics[content]);
    const way = room - length;
    return { room, length, way, ratio: (metrics[content] - metrics[view]) / way, start: metrics[content_start] };
  }

  update() {
    const { track, bar, direction, workspace } = this;
    const { room, length, way, ratio, start } = this.measure();
    // On an empty workspace they would tell of scripts that are not there.
    track.hidden = ratio <= 0 || (workspace.get_top_blocks().length === 0 && workspace.get_comments().length === 0);
    track.style[direction.start] = `${workspace.get_view()[direction.start]}px`;
    track.style[direction.size] = `${room}px`;
    bar.style[direction.size] = `${length}px`;
    const place = Math.min(way, Math.max(0, (-workspace.scroll_xy[direction.scroll] - start) / ratio));
    bar.style.translate = direction.scroll === 'x' ? `${place}px` : `0 ${place}px`;
  }

  /** Beside the bar, its middle comes to the pointer; from there on it is dragged. */
  private press(event: PointerEvent) {
    if (event.button !== 0) return;
    event.preventDefault();
    const { track, bar, workspace, direction } = this;
    const { length, way, ratio, start } = this.measure();
    const track_start = track.getBoundingClientRect()[direction.start];
    const bar_start = bar.getBoundingClientRect()[direction.start];
    const grip = event.target === bar ? event[direction.pointer] - bar_start : length / 2;
    const follow = (pointer: PointerEvent) => {
      const place = Math.min(way, Math.max(0, pointer[direction.pointer] - track_start - grip));
      const scroll = { ...workspace.scroll_xy, [direction.scroll]: -place * ratio - start };
      workspace.scroll_to(scroll.x, scroll.y);
    };
    const end = new AbortController();
    track.setPointerCapture(event.pointerId);
    track.classList.add('blocklyHeld');
    track.addEventListener('pointermove', follow, { signal: end.signal });
    track.addEventListener(
      'lostpointercapture',
      () => {
        end.abort();
        track.classList.remove('blocklyHeld');
      },
      { once: true },
    );
    if (event.target !== bar) follow(event);
  }
}
