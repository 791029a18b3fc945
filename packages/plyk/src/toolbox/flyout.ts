/** The sheet beside the toolbox from which blocks are taken. */

import { events } from '../change/event_service.ts';
import { press_flyout_block } from '../drag/press_flyout.ts';
import { find_pressed_field } from '../drag/press_workspace.ts';
import { stack_height } from '../drawing/block_layout.ts';
import type { BlockSvg } from '../drawing/view.ts';
import { FLYOUT_SCALE } from '../injection_options.ts';
import { UIEventType } from '../interfaces.ts';
import { widget_div } from '../page/widget_div.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { page_hooks } from '../page_hooks.ts';
import { runtime_data } from '../runtime_data.ts';
import { is_block_element } from '../stored/xml_read.ts';
import { FlyoutBlocks } from './flyout_blocks.ts';
import { FlyoutItems, number_in, read_placing } from './flyout_items.ts';
import type { FlyoutPiece } from './flyout_rows.ts';
import { lay_out_flyout } from './flyout_rows.ts';
import { FlyoutWorkspace } from './flyout_workspace.ts';

/** The least that a workspace needs beside the flyout, in px: somewhere to drop a block. */
const LEAST_ROOM = 100;

type Placed = { piece: FlyoutPiece; put: (x: number, y: number) => void };

export class VerticalFlyout {
  readonly workspace: FlyoutWorkspace;
  /** The sheet itself, in its place beside the toolbox. */
  readonly element = document.createElement('div');
  /** Ends what is bound to the blocks shown; called before others are. */
  readonly listeners: (() => void)[] = [];
  /** Free room above the first block, in px. */
  top_padding = 12;
  private readonly target: WorkspaceSvg;
  private readonly frame: HTMLDivElement;
  private readonly items: FlyoutItems;
  private readonly blocks: FlyoutBlocks;
  private auto_close = true;
  private radius = 0;

  constructor(target: WorkspaceSvg) {
    this.target = target;
    const { fixed_width, corner_radius } = target.options.flyout;
    this.frame = document.createElement('div');
    this.frame.className = 'blocklyFlyoutFrame';
    this.frame.style.setProperty('--flyout-width', `${fixed_width}px`);
    this.frame.append(this.element);
    target.injection_div.append(this.frame);
    this.element.className = 'blocklyFlyout blocklyFlyoutHidden';
    this.workspace = new FlyoutWorkspace(this.element, target);
    this.svg_root.setAttribute('class', 'blocklyFlyoutDrawing');
    this.background.setAttribute('class', 'blocklyFlyoutBackground');
    this.blocks = new FlyoutBlocks(this.workspace, target.options.flyout.is_lasting);
    this.items = new FlyoutItems(target.flyout_parts, FLYOUT_SCALE, this.workspace.panels);
    this.workspace.canvas.svg_group.prepend(this.items.layer);
    this.corner_radius = corner_radius;
    this.is_auto_close = true;
  }

  get svg_root() {
    return this.workspace.svg_root;
  }

  get background() {
    return this.workspace.background;
  }

  get width() {
    return this.workspace.get_view().width;
  }

  get height() {
    return this.workspace.get_view().height;
  }

  get_scale() {
    return this.workspace.get_scale();
  }

  is_visible() {
    return !this.element.classList.contains('blocklyFlyoutHidden');
  }

  /** Whether it closes by itself; otherwise it stands beside the workspace and stays, as long as both have room. */
  get is_auto_close() {
    return this.auto_close || !this.has_room();
  }

  set is_auto_close(on: boolean) {
    this.auto_close = on;
    this.dock();
  }

  /** Whether enough of the workspace is free while the flyout is open. */
  has_room() {
    const { right } = this.target.injection_div.getBoundingClientRect();
    const { left } = this.frame.getBoundingClientRect();
    return right - left - this.target.options.flyout.fixed_width >= LEAST_ROOM;
  }

  /** Takes its place beside the workspace, or over it. Tells whether it had the other one before. */
  dock() {
    const { classList } = this.frame;
    const was_docked = classList.contains('blocklyFlyoutDocked');
    return classList.toggle('blocklyFlyoutDocked', !this.is_auto_close) !== was_docked;
  }

  get corner_radius() {
    return this.radius;
  }

  set corner_radius(radius: number) {
    this.radius = radius;
    this.element.style.borderRadius = `0 ${radius}px ${radius}px 0`;
    this.workspace.set_corner_radius(radius);
  }

  /** Shows blocks, labels, buttons and gaps, given as XML. */
  show(contents: Element[], { keep_scroll = false } = {}) {
    const { workspace } = this;
    const was_visible = this.is_visible();
    this.set_visible(true);
    events.disable();
    try {
      this.fill(contents);
    } finally {
      events.enable();
    }
    if (!keep_scroll) workspace.scroll_to(0, 0);
    workspace.draw();
    if (!was_visible) this.target.fire_ui(UIEventType.FLYOUT_SHOW, false, true);
  }

  hide() {
    if (!this.is_visible()) return;
    this.set_visible(false);
    this.target.fire_ui(UIEventType.FLYOUT_SHOW, true, false);
  }

  /** Whether a block made from an element may be shown again the next time, instead of a new one. */
  check_if_cache_block(element: Element): boolean {
    return element.getAttribute('uncache') !== 'true';
  }

  /** Makes a shown block react to the pointer. Whatever is bound here has its end in `listeners`. */
  add_block_listeners(root: SVGGElement, block: BlockSvg) {
    this.listeners.push(
      events.bind_event_with_checks(root, 'pointerdown', this, (event) => this.block_mouse_down(event, block)),
      events.bind_event_with_checks(root, 'pointerenter', block, block.add_hover),
      events.bind_event_with_checks(root, 'pointermove', this, ({ clientX, buttons }) => {
        if (buttons === 0 && !runtime_data.editing) this.workspace.draw_aside(block, clientX);
      }),
      // A finger leaves when it is lifted: what it has touched is used next.
      events.bind_event_with_checks(root, 'pointerleave', block, (event) => {
        if (event.pointerType !== 'touch') block.remove_hover();
      }),
      this.target.options.flyout.watch_block(block),
    );
  }

  /** A press on a block takes a copy of it to the workspace as soon as it moves. */
  block_mouse_down(event: PointerEvent, block: BlockSvg) {
    event.stopPropagation();
    const { editing } = runtime_data;
    widget_div.hide();
    const target = event.target as Element;
    const field = find_pressed_field(this.workspace.block_at(target), target);
    const click = () => {
      // A finger does not pass over blocks: its tap brings the end of a long one.
      if (!field && event.pointerType === 'touch') this.workspace.draw_aside(block, event.clientX);
      // Blocks get more inputs only once they are taken.
      if (field?.field_type !== 'FieldMutation' && (field !== editing || page_hooks.is_second_press()))
        field?.show_editor();
    };
    this.target.gesture.start(event, press_flyout_block(this.target, block, event, click));
  }

  /** What was typed and chosen on its blocks does not outlast the project. */
  forget_blocks() {
    this.blocks.forget();
  }

  dispose() {
    for (const end of this.listeners.splice(0)) end();
    this.workspace.dispose();
  }

  private set_visible(on: boolean) {
    const { classList } = this.element;
    // Read once: the attribute may be taken away again while the flyout is open, and nothing may move then.
    if (on && !this.is_visible()) {
      classList.toggle('blocklyFlyoutAtOnce', this.svg_root.getAttribute('disable-animation') === 'true');
    }
    classList.toggle('blocklyFlyoutHidden', !on);
    // Its size is known only while it is shown.
    if (on) this.workspace.resize();
  }

  private fill(contents: Element[]) {
    for (const end of this.listeners.splice(0)) end();
    const { left } = this.target.options.flyout.padding;
    const right = this.width / FLYOUT_SCALE - left;
    const blocks = this.blocks.show(contents.filter(is_block_element), (element) => this.check_if_cache_block(element));
    for (const block of blocks.values()) this.listen_to(block);
    const others = contents.filter((element) => /^(label|button)$/i.test(element.tagName));
    const items = new Map(this.items.show(others, right - left).map((item, index) => [others[index], item]));

    const placed: Placed[] = [];
    let top = this.top_padding / FLYOUT_SCALE;
    for (const element of contents) {
      const block = blocks.get(element);
      const item = items.get(element);
      if (block) placed.push(this.place_block(block, element));
      else if (item) placed.push(this.place(element, item.size, item.draw_at, item.padding));
      else if (/^sep$/i.test(element.tagName)) {
        const gap = number_in(element, 'gap') ?? this.default_gap;
        const above = placed.at(-1);
        if (above) above.piece.gap = gap;
        else top += gap;
      }
    }
    const { places, height } = lay_out_flyout(
      placed.map(({ piece }) => piece),
      { left, right, top },
    );
    for (const [index, { put }] of placed.entries()) put(...(places[index] ?? [0, 0]));
    this.workspace.show_blocks([...blocks.values()], height);
  }

  private get default_gap() {
    return this.target.options.flyout.blocks.default_gap;
  }

  private place(element: Element, size: { width: number; height: number }, put: Placed['put'], padding = 0): Placed {
    const gap = number_in(element, 'gap') ?? Math.max(0, this.default_gap - padding);
    return { piece: { ...size, ...read_placing(element, FLYOUT_SCALE), gap }, put };
  }

  private place_block(block: BlockSvg, element: Element): Placed {
    const [dx, dy] = block.layout.head ? this.target.options.flyout.blocks.head_block_offset : [0, 0];
    const size = { width: block.layout.reach + dx, height: stack_height(block) + dy };
    return this.place(element, size, (x, y) => block.move_to(x + dx, y + dy));
  }

  private listen_to(block: BlockSvg) {
    this.add_block_listeners(block.get_svg_root(), block);
    // A flyout that closes below the pointer hears of no leaving.
    this.listeners.push(() => block.remove_hover());
  }
}
