/**
 * Where the blocks are on the screen. Three spaces: workspace units (a block's stored place), px of the view (units times
 * `scale` plus `scroll_xy`), and px of the page.
 *
 * Changes ask for a drawing, which comes with the next frame; places and sizes are right at once.
 */

import { events } from '../change/event_service.ts';
import { UIEvent } from '../change/events.ts';
import { type Area, grown, joined, nearest_in } from '../drawing/area.ts';
import { BlockCanvas } from '../drawing/block_canvas.ts';
import { make_defs } from '../drawing/definitions_svg.ts';
import { Grid } from '../drawing/grid.ts';
import { svg_element } from '../drawing/svg.ts';
import { check_text_widths } from '../drawing/text_width.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { type CompleteOptions, complete_options, type InjectionOptions } from '../injection_options.ts';
import { UIEventType } from '../interfaces.ts';
import { Workspace } from '../model/workspace.ts';
import type { NoteSvg } from '../notes/note_svg.ts';
import type { Scrollbars } from './scrollbars.ts';
import { widget_div } from './widget_div.ts';

type Point = { x: number; y: number };

/** Workspace units that stay free round what is shown whole. */
const EDGE = 16;

export class WorkspaceView extends Workspace {
  readonly options: CompleteOptions;
  readonly injection_div: HTMLDivElement;
  readonly svg_root: SVGSVGElement;
  readonly defs: SVGDefsElement;
  /** Paper, blocks and notes: one layer, which the browser moves without repainting it. */
  readonly svg_group: SVGGElement;
  readonly background: SVGRectElement;
  readonly canvas: BlockCanvas;
  /** Holds the notes that lie on the workspace: below the blocks, so that none gets lost under a large note. */
  readonly note_layer: SVGGElement;
  /** The layer above everything in which dragged blocks stand; the group's corner is that of the dragged element. */
  readonly drag_surface: { svg: SVGSVGElement; group: SVGGElement };
  readonly disabled_pattern_id: string;
  scrollbar: Scrollbars | undefined;
  private readonly grid: Grid | undefined;
  private readonly resize_observer: ResizeObserver;
  private scale: number;
  private scroll: Point = { x: 0, y: 0 };
  /** The drawn part of the injection element, from the corner of that. */
  private view = { left: 0, top: 0, width: 0, height: 0 };
  private frame = 0;
  private text_state = check_text_widths();

  constructor(injection_div: HTMLDivElement, options: InjectionOptions) {
    super(options.id === undefined ? {} : { id: options.id });
    this.options = complete_options(options);
    this.field_max_length = this.options.field_max_length;
    this.scale = this.options.zoom.startScale;
    this.injection_div = injection_div;
    this.disabled_pattern_id = `blocklyDisabledPattern${this.id}`;

    this.svg_root = svg_element('svg', { class: 'blocklySvg', tabindex: -1 }, injection_div);
    this.defs = make_defs(this.svg_root, this.disabled_pattern_id);
    const all = { class: 'blocklyMainBackground', width: '100%', height: '100%', fill: 'transparent' };
    this.background = svg_element('rect', all, this.svg_root);
    this.svg_group = svg_element('g', { class: 'blocklyWorkspace' }, this.svg_root);
    if (options.grid) {
      this.grid = new Grid(options.grid, this.defs, `blocklyGrid${this.id}`);
      this.svg_group.append(this.grid.rect);
    }
    this.note_layer = svg_element('g', { class: 'blocklyBubbleCanvas' }, this.svg_group);
    this.canvas = new BlockCanvas(() => this.get_shown_stacks());
    this.svg_group.append(this.canvas.svg_group);
    const surface = svg_element('svg', { class: 'blocklyBlockDragSurface' }, injection_div);
    this.drag_surface = { svg: surface, group: svg_element('g', {}, surface) };
    this.apply_scale();
    this.resize_observer = new ResizeObserver(() => this.resize());
    this.resize_observer.observe(this.svg_root);
  }

  // What lies in a drawn workspace is drawn

  override get_block_by_id(id: string) {
    return super.get_block_by_id(id) as BlockSvg | null;
  }

  override get_all_blocks() {
    return super.get_all_blocks() as BlockSvg[];
  }

  override get_top_blocks(ordered?: boolean) {
    return super.get_top_blocks(ordered) as BlockSvg[];
  }

  override get_comments() {
    return super.get_comments() as NoteSvg[];
  }

  override get_comment_by_id(id: string) {
    return super.get_comment_by_id(id) as NoteSvg | null;
  }

  override new_comment(id?: string) {
    return super.new_comment(id) as NoteSvg;
  }

  // Drawing

  /** Something changed; the next frame shows it. */
  request_draw(block?: BlockSvg) {
    this.canvas.invalidate(block);
    this.request_frame();
  }

  request_frame() {
    this.frame ||= requestAnimationFrame(() => this.draw());
  }

  /** The stacks that may be drawn. */
  get_shown_stacks() {
    return this.get_top_blocks();
  }

  /** Draws now what is seen. */
  draw() {
    cancelAnimationFrame(this.frame);
    this.frame = 0;
    this.canvas.update(this.get_view_area());
    this.scrollbar?.update();
  }

  /** Completes the group of all blocks, for an image of them. The next frame takes away again what is not seen. */
  draw_whole(): SVGGElement {
    this.canvas.draw_all();
    this.request_frame();
    return this.canvas.svg_group;
  }

  /** What the view shows, in workspace units. */
  get_view_area(): Area {
    const { scale, scroll, view } = this;
    return {
      left: -scroll.x / scale,
      top: -scroll.y / scale,
      right: (view.width - scroll.x) / scale,
      bottom: (view.height - scroll.y) / scale,
    };
  }

  /** The element changed its size, or a font has arrived. */
  resize() {
    const outer = this.injection_div.getBoundingClientRect();
    const { left, top, width, height } = this.svg_root.getBoundingClientRect();
    this.view = { left: left - outer.left, top: top - outer.top, width, height };
    const text_state = check_text_widths();
    if (text_state !== this.text_state) {
      this.text_state = text_state;
      for (const block of this.get_all_blocks()) block.redraw();
    }
    this.apply_scroll();
  }

  // Places

  to_page([x, y]: [number, number]): [number, number] {
    const { left, top } = this.svg_root.getBoundingClientRect();
    return [left + this.scroll.x + x * this.scale, top + this.scroll.y + y * this.scale];
  }

  from_page(page_x: number, page_y: number): [number, number] {
    const { x, y } = this.to_view(page_x, page_y);
    return [(x - this.scroll.x) / this.scale, (y - this.scroll.y) / this.scale];
  }

  /** A point of the page as one of the view. */
  to_view(x: number, y: number): Point {
    const { left, top } = this.svg_root.getBoundingClientRect();
    return { x: x - left, y: y - top };
  }

  get_view() {
    return this.view;
  }

  // Scrolling

  get scroll_xy(): Point {
    return { ...this.scroll };
  }

  set scroll_xy({ x, y }: Point) {
    this.scroll_to(x, y);
  }

  translate(x: number, y: number) {
    this.scroll_to(x, y);
  }

  /** Of all blocks that are seen, and all notes. */
  private get_content_area() {
    return this.canvas.get_content_area(this.get_comments().map((note) => note.get_area()));
  }

  /** Px at the current scale. The content is the box round all blocks and the room to scroll beyond it. */
  get_metrics() {
    const { scale, view } = this;
    const box = this.get_content_area();
    const part = Number.parseFloat(this.options.workspace.content_margin) / 100;
    const [beside, above] = [view.width * part, view.height * part];
    return {
      viewWidth: view.width,
      viewHeight: view.height,
      contentLeft: box.left * scale - beside,
      contentTop: box.top * scale - above,
      contentWidth: (box.right - box.left) * scale + 2 * beside,
      contentHeight: (box.bottom - box.top) * scale + 2 * above,
    };
  }

  /** An image of blocks stands still: the page round it scrolls. */
  can_scroll() {
    return !this.options.readOnly;
  }

  /** Puts the workspace's origin at a point of the view. */
  scroll_to(x: number, y: number) {
    if (x === this.scroll.x && y === this.scroll.y) return;
    widget_div.hide();
    this.place_view({ x, y });
  }

  /** To where the view was before, or as near to it as there still is something to see. */
  scroll_back_to(x: number, y: number) {
    this.scroll_to(...nearest_in(this.get_scroll_range(), x, y));
  }

  /**
   * Scrolls as little as it takes to see all blocks and notes whole, across and down as far as they fit. Where there is
   * room they keep clear of what covers that many px at the right.
   */
  show_all_that_fits(covered = 0) {
    const { scale, view, scroll } = this;
    const { left, top, right, bottom } = grown(this.get_content_area(), EDGE);
    const shift = (start: number, end: number, size: number, now: number) => {
      if ((end - start) * scale <= size) return Math.max(-start * scale, Math.min(size - end * scale, now));
      // What does not fit leaves no room free before it.
      return Math.min(-start * scale, now);
    };
    const clear = view.width - covered;
    const width = (right - left) * scale <= clear ? clear : view.width;
    this.scroll_to(shift(left, right, width, scroll.x), shift(top, bottom, view.height, scroll.y));
  }

  /**
   * As far as a hand can scroll. A view beyond the end, as after zooming or when a script was deleted, comes back with
   * the hand and doesn't jump.
   */
  scroll_within_content(x: number, y: number) {
    const { x: now_x, y: now_y } = this.scroll;
    const here = { left: now_x, top: now_y, right: now_x, bottom: now_y };
    this.scroll_to(...nearest_in(joined(this.get_scroll_range(), here), x, y));
  }

  /** An edit that scrolls, too. Whoever takes it back sees what they saw before, unless they have scrolled since. */
  change_and_scroll(edit: () => void) {
    const [last, before] = [this.get_undo_stack().at(-1), this.scroll_xy];
    this.change(edit);
    const step = this.get_undo_stack().at(-1);
    if (step && step !== last) step.view = { before, after: this.scroll_xy };
  }

  override undo(redo = false) {
    const step = super.undo(redo);
    if (!step?.view) return step;
    const { before, after } = step.view;
    const [from, to] = redo ? [before, after] : [after, before];
    if (from.x === this.scroll.x && from.y === this.scroll.y) this.scroll_to(to.x, to.y);
    return step;
  }

  /** Where the workspace's origin may stand in the view. */
  private get_scroll_range(): Area {
    const { viewWidth, viewHeight, contentLeft, contentTop, contentWidth, contentHeight } = this.get_metrics();
    return {
      left: viewWidth - contentLeft - contentWidth,
      top: viewHeight - contentTop - contentHeight,
      right: -contentLeft,
      bottom: -contentTop,
    };
  }

  private place_view(scroll: Point) {
    const before = this.scroll;
    this.scroll = scroll;
    this.apply_scroll();
    if (scroll.x !== before.x) this.fire_ui(UIEventType.H_SCROLLBAR_SET, before.x, scroll.x);
    if (scroll.y !== before.y) this.fire_ui(UIEventType.V_SCROLLBAR_SET, before.y, scroll.y);
  }

  /** What goes along with the blocks though it lies above them. */
  protected follow_view() {}

  private apply_scroll() {
    const { scroll, scale } = this;
    // On whole px, or the browser would blur the texts. Nothing round the group or in it may have a scale too: Chromium
    // would paint everything at each step.
    this.svg_group.style.transform = `translate(${Math.round(scroll.x)}px, ${Math.round(scroll.y)}px) scale(${scale})`;
    this.grid?.cover(this.get_view_area());
    this.follow_view();
    this.request_frame();
  }

  // Zoom

  private apply_scale() {
    this.drag_surface.group.setAttribute('transform', `scale(${this.scale})`);
    this.grid?.set_scale(this.scale);
  }

  get_scale() {
    return this.scale;
  }

  /** Zooms round a point of the view, its middle when none is given. */
  set_scale(scale: number, centre: Point = { x: this.view.width / 2, y: this.view.height / 2 }) {
    const { minScale, maxScale } = this.options.zoom;
    const before = this.scale;
    const after = Math.min(maxScale, Math.max(minScale, scale));
    if (after === before) return;
    widget_div.hide();
    this.scale = after;
    this.apply_scale();
    const ratio = after / before;
    const { x, y } = this.scroll;
    this.place_view({ x: centre.x - (centre.x - x) * ratio, y: centre.y - (centre.y - y) * ratio });
    this.fire_ui(UIEventType.SCALE, before, after);
  }

  /** By so many steps larger, or smaller when there are less than none. */
  zoom_by(steps: number, centre?: Point) {
    this.set_scale(this.scale * this.options.zoom.scaleSpeed ** steps, centre);
  }

  get_grid() {
    return this.grid ?? null;
  }

  fire_ui(type: UIEventType, old_value?: unknown, new_value?: unknown, block_id?: string) {
    const block = block_id === undefined ? {} : { block_id };
    events.fire(new UIEvent({ type, workspace_id: this.id, old_value, new_value, ...block }));
  }

  override dispose() {
    this.resize_observer.disconnect();
    super.dispose();
    cancelAnimationFrame(this.frame);
    this.injection_div.remove();
  }
}
