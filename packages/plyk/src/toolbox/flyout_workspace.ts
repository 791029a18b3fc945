/**
 * The workspace in which the blocks of a flyout stand. It shows the blocks it is told to; others may be built in it and
 * thrown away, to read something from them, and are never seen.
 */

import { svg_element } from '../drawing/svg.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { FLYOUT_SCALE } from '../injection_options.ts';
import { WorkspaceSvg } from '../page/workspace_svg.ts';

/** Kept free round a block that lies over the flyout's edge, for its outline and shadow. In px. */
const RIM = 5;

export class FlyoutWorkspace extends WorkspaceSvg {
  override readonly is_flyout = true;
  private shown: BlockSvg[] = [];
  private content_height = 0;
  private corner_radius = 0;
  private hovered: BlockSvg | null = null;
  private readonly visible_part: SVGPathElement;

  constructor(panel: HTMLDivElement, { options }: WorkspaceSvg) {
    const { notch, tooltip, field_max_length } = options;
    const zoom = { startScale: FLYOUT_SCALE, minScale: FLYOUT_SCALE, maxScale: FLYOUT_SCALE };
    super(panel, { notch, tooltip, field_max_length, zoom, readOnly: true });
    const id = `blocklyFlyoutClip${this.id}`;
    this.visible_part = svg_element('path', {}, svg_element('clipPath', { id }, this.defs));
    svg_element('g', { 'clip-path': `url(#${id})` }, this.svg_root).append(this.background, this.svg_group);
  }

  override get_shown_stacks() {
    return this.shown;
  }

  /** `height`: up to the end of the last block, in workspace units. */
  show_blocks(blocks: BlockSvg[], height: number) {
    this.shown = blocks;
    this.content_height = height;
    this.scroll_back_to(0, this.scroll_xy.y);
    this.request_draw();
  }

  override can_scroll() {
    return true;
  }

  /** It scrolls up and down, as far as there is something. */
  override get_metrics() {
    const { width: viewWidth, height: viewHeight } = this.get_view();
    const contentHeight = Math.max(viewHeight, this.content_height * this.get_scale());
    return { viewWidth, viewHeight, contentLeft: 0, contentTop: 0, contentWidth: viewWidth, contentHeight };
  }

  set_corner_radius(radius: number) {
    this.corner_radius = radius;
    this.cut_at_edge();
  }

  override resize() {
    super.resize();
    // The first size is taken while the workspace is still being built.
    if (!this.visible_part) return;
    this.cut_at_edge();
    this.scroll_back_to(0, this.scroll_xy.y);
  }

  /** A block that is wider than the flyout lies over its edge while the pointer rests on it. */
  override set_hovered(block: BlockSvg | null) {
    this.hovered = block;
    this.cut_at_edge();
  }

  protected override follow_view() {
    super.follow_view();
    if (this.hovered) this.cut_at_edge();
  }

  private cut_at_edge() {
    const { hovered } = this;
    const { width, height } = this.get_view();
    const r = Math.min(this.corner_radius, height / 2);
    let path = `M0 0H${width - r}a${r} ${r} 0 0 1 ${r} ${r}V${height - r}a${r} ${r} 0 0 1 ${-r} ${r}H0z`;
    if (hovered) {
      const scale = this.get_scale();
      const [x, y] = hovered.get_location();
      const { x: scroll_x, y: scroll_y } = this.scroll_xy;
      const right = (x + hovered.layout.reach) * scale + scroll_x;
      if (right > width) {
        const top = y * scale + scroll_y - RIM;
        path += `M${width} ${top}H${right + RIM}v${hovered.layout.height * scale + 2 * RIM}H${width}z`;
      }
    }
    this.visible_part.setAttribute('d', path);
  }
}
