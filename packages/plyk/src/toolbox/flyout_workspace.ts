/**
 * The workspace in which the blocks of a flyout stand. It shows the blocks it is told to; others may be built in it and
 * thrown away, to read something from them, and are never seen.
 */

import { events } from '../change/event_service.ts';
import { type BaseEvent, UIEvent } from '../change/events.ts';
import { svg_element } from '../drawing/svg.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { FLYOUT_SCALE } from '../injection_options.ts';
import { BlockEventType, UIEventType } from '../interfaces.ts';
import { listen_to_wheel } from '../page/wheel.ts';
import { WorkspaceSvg } from '../page/workspace_svg.ts';
import { runtime_data } from '../runtime_data.ts';
import { FlyoutPanels } from './flyout_panels.ts';

/** Kept free round a block that lies over the flyout's edge, for its outline and shadow. In px. */
const RIM = 5;
/** So near the edge of the window the pointer has come to the end of a block. In px. */
const END = 60;

export class FlyoutWorkspace extends WorkspaceSvg {
  override readonly is_flyout = true;
  readonly panels: FlyoutPanels;
  private shown: BlockSvg[] = [];
  private content_height = 0;
  private corner_radius = 0;
  private hovered: BlockSvg | null = null;
  /** A block that stands further left than its place, for its end to be in the window. */
  private drawn_aside: { block: BlockSvg; left: number } | undefined;
  private readonly visible_part: SVGPathElement;

  constructor(element: HTMLDivElement, target: WorkspaceSvg) {
    const { notch, tooltip, field_max_length } = target.options;
    const zoom = { startScale: FLYOUT_SCALE, minScale: FLYOUT_SCALE, maxScale: FLYOUT_SCALE };
    super(element, { notch, tooltip, field_max_length, zoom, readOnly: true });
    this.panels = new FlyoutPanels(this, () => target.refresh_toolbox_selection());
    listen_to_wheel(this, element);
    const id = `blocklyFlyoutClip${this.id}`;
    this.visible_part = svg_element('path', {}, svg_element('clipPath', { id }, this.defs));
    svg_element('g', { 'clip-path': `url(#${id})` }, this.svg_root).append(this.background, this.svg_group);
    this.add_event_listener(BlockEventType.UI, (event: BaseEvent) => {
      if (event instanceof UIEvent && event.type === UIEventType.FIELD_FOCUS_CHANGE) this.cut_at_edge();
    });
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

  /** A block that is wider than the flyout lies over its edge while the pointer rests on it, and while it is edited. */
  override set_hovered(block: BlockSvg | null) {
    if (this.hovered !== block) this.hovered?.svg_group.classList.remove('blocklyHover');
    this.hovered = block;
    this.cut_at_edge();
  }

  protected override follow_view() {
    super.follow_view();
    if (!this.visible_part) return;
    this.panels.follow_view();
    this.cut_at_edge();
  }

  /** What is typed makes its block wider. */
  override draw() {
    super.draw();
    if (this.visible_part) this.cut_at_edge();
  }

  /** The end of a block that is wider than the window comes to the pointer as that goes along the block. */
  draw_aside(block: BlockSvg, pointer: number) {
    const scale = this.get_scale();
    const left = this.drawn_aside?.block === block ? this.drawn_aside.left : block.get_location()[0];
    const start = this.to_page([left, 0])[0];
    // In a narrow workspace the flyout may reach further.
    const boxes = [this.injection_div.closest('.injectionDiv'), this.svg_root];
    const room = Math.max(...boxes.map((box) => box?.getBoundingClientRect().right ?? 0));
    const hidden = start + block.layout.reach * scale + RIM - room;
    if (hidden <= 0) return;
    this.drawn_aside = { block, left };
    const part = Math.min(1, Math.max(0, (pointer - start) / (room - start - END)));
    this.move_aside(block, left - (hidden * part) / scale);
    this.cut_at_edge();
  }

  override dispose() {
    this.panels.dispose();
    super.dispose();
  }

  private move_aside(block: BlockSvg, x: number) {
    events.without(() => block.move_to(x, block.get_location()[1]));
  }

  private get_whole_blocks() {
    const edited = runtime_data.editing?.source_block as BlockSvg | null | undefined;
    return new Set([this.hovered, edited?.workspace === this ? edited.get_root_block() : null]);
  }

  private cut_at_edge() {
    const whole = this.get_whole_blocks();
    const { drawn_aside } = this;
    if (drawn_aside && !whole.has(drawn_aside.block)) {
      this.drawn_aside = undefined;
      if (!drawn_aside.block.disposed) this.move_aside(drawn_aside.block, drawn_aside.left);
    }
    const { width, height } = this.get_view();
    const r = Math.min(this.corner_radius, height / 2);
    let path = `M0 0H${width - r}a${r} ${r} 0 0 1 ${r} ${r}V${height - r}a${r} ${r} 0 0 1 ${-r} ${r}H0z`;
    const scale = this.get_scale();
    const { x: scroll_x, y: scroll_y } = this.scroll_xy;
    for (const block of whole) {
      if (!block || block.disposed) continue;
      const [x, y] = block.get_location();
      const right = (x + block.layout.reach) * scale + scroll_x;
      if (right > width) {
        const top = y * scale + scroll_y - RIM;
        path += `M${width} ${top}H${right + RIM}v${block.layout.height * scale + 2 * RIM}H${width}z`;
      }
    }
    this.visible_part.setAttribute('d', path);
  }
}
