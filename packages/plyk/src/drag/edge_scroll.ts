import type { WorkspaceSvg } from '../page/workspace_svg.ts';

/** Within this distance of the edge the workspace scrolls, faster the nearer the pointer is. */
const EDGE = 40;
/** Px a second. */
const FASTEST = 1200;
/** A hand may only pass the edge, or drop something there: after so many ms the workspace begins to scroll, slowly. */
const PATIENCE = 250;
const RUN_UP = 800;
/** A hand that has gone further than this, in px, is still on its way, perhaps to the toolbox. */
const REST = 10;
/** A page that was busy for longer does not make up for it. */
const LONGEST_FRAME = 50;

/** Scrolls the workspace while something is held near its edge. */
export class EdgeScroll {
  private readonly workspace: WorkspaceSvg;
  private speed = { x: 0, y: 0 };
  private frame = 0;
  private since: number | undefined;
  private last = 0;
  private rest = { x: 0, y: 0 };

  constructor(workspace: WorkspaceSvg) {
    this.workspace = workspace;
  }

  /** Called with each move of the pointer. */
  point_at(x: number, y: number) {
    const box = this.workspace.svg_root.getBoundingClientRect();
    this.speed = { x: speed_between(x - box.left, box.right - x), y: speed_between(y - box.top, box.bottom - y) };
    if (this.speed.x === 0 && this.speed.y === 0) this.stop();
    else this.frame ||= requestAnimationFrame((now) => this.step(now));
    const has_begun = this.since !== undefined && this.last - this.since >= PATIENCE;
    if (has_begun || Math.hypot(x - this.rest.x, y - this.rest.y) <= REST) return;
    this.rest = { x, y };
    this.since = undefined;
  }

  stop() {
    cancelAnimationFrame(this.frame);
    this.frame = 0;
    this.since = undefined;
  }

  private step(now: number) {
    this.since ??= now;
    const seconds = Math.min(now - this.last, LONGEST_FRAME) / 1000;
    this.last = now;
    // Asked for first: whoever hears of the scrolling may end the drag.
    this.frame = requestAnimationFrame((next) => this.step(next));
    const waited = now - this.since - PATIENCE;
    if (waited < 0) return;
    const px = seconds * Math.min(1, waited / RUN_UP);
    const { x, y } = this.workspace.scroll_xy;
    this.workspace.scroll_within_content(x + this.speed.x * px, y + this.speed.y * px);
  }
}

/** Towards the nearer edge; nothing beyond it. */
function speed_between(before: number, after: number) {
  const nearest = Math.min(before, after);
  if (nearest >= EDGE || nearest < 0) return 0;
  return (before < after ? 1 : -1) * FASTEST * (1 - nearest / EDGE) ** 2;
}
