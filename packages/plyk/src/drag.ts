/**
 * The one pointer state machine of a workspace: nothing, pressed, dragging. What a press turns into is decided when the
 * pointer has moved a few px; until then it is a click.
 *
 * A `Drag` is what moves: a stack of blocks, a note, the workspace itself.
 */
import { BlockDrag } from './block_drag.ts';
import { type Field, field_at } from './field.ts';
import { UIEventType } from './interfaces.ts';
import { json } from './json.ts';
import type { BlockSvg } from './view.ts';
import { widget_div } from './widget_div.ts';
import type { WorkspaceSvg } from './workspace_svg.ts';

export interface Drag {
  /** In px of the page. */
  move(x: number, y: number): void;
  /** The workspace scrolled or zoomed below the pointer. */
  follow(): void;
  /** Whether the workspace scrolls when the pointer comes near its edge. */
  can_scroll(): boolean;
  drop(): void;
  cancel(): void;
}

/** What a press may become. */
export type Press = { start: (x: number, y: number) => Drag | undefined; click: () => void; release?: () => void };

const START_DISTANCE = { mouse: 4, pen: 6, touch: 8 };
/** Within this distance of the edge the workspace scrolls, faster the nearer the pointer is. */
const EDGE = 48;
const FASTEST = 18;
/** A hand on its way to the toolbox only passes the edge: the workspace scrolls after so many ms there. */
const PATIENCE = 250;

type Hold = { press: Press; pointer_id: number; x: number; y: number; distance: number };

export class Gesture {
  private readonly workspace: WorkspaceSvg;
  private hold: Hold | undefined;
  private drag: Drag | undefined;
  private pointer: [number, number] = [0, 0];
  private scroll_frame = 0;
  private at_edge_since: number | undefined;
  private readonly ended = new AbortController();

  constructor(workspace: WorkspaceSvg) {
    this.workspace = workspace;
    const { signal } = this.ended;
    const { svg_root } = workspace;
    svg_root.addEventListener('pointerdown', (event) => this.press_workspace(event), { signal });
    svg_root.addEventListener('wheel', (event) => this.wheel(event), { signal, passive: false });
    svg_root.addEventListener('contextmenu', (event) => this.open_menu(event), { signal });
    // On the window, so that nothing is lost when the pointer leaves the editor.
    window.addEventListener('pointermove', (event) => this.move(event), { signal, capture: true });
    window.addEventListener('pointerup', (event) => this.release(event), { signal, capture: true });
    window.addEventListener('pointercancel', () => this.cancel(), { signal, capture: true });
  }

  dispose() {
    this.ended.abort();
  }

  get is_dragging_block() {
    return this.drag instanceof BlockDrag;
  }

  get target_block(): BlockSvg | null {
    return this.drag instanceof BlockDrag ? this.drag.block : null;
  }

  /** Begins to watch a press on any element: a block of the flyout, a note. */
  start(event: PointerEvent, press: Press) {
    if (this.hold || this.drag || event.button !== 0) return;
    // A finger's events would otherwise all go to the element it touched first.
    if (event.target instanceof Element && event.target.hasPointerCapture(event.pointerId)) {
      event.target.releasePointerCapture(event.pointerId);
    }
    const distance = START_DISTANCE[event.pointerType as keyof typeof START_DISTANCE] ?? START_DISTANCE.mouse;
    this.hold = { press, pointer_id: event.pointerId, x: event.clientX, y: event.clientY, distance };
  }

  /**
   * Begins to watch a press on a block of the flyout. Once it moves, a copy of it is dragged into this workspace,
   * under the same point of the pointer; `click` is what the press means otherwise. A finger that goes up or down
   * scrolls the flyout.
   */
  start_from_flyout(event: PointerEvent, block: BlockSvg, click: () => void) {
    const { workspace } = this;
    const place = block.get_location();
    const { viewHeight, contentHeight } = block.workspace.get_metrics();
    const can_scroll = event.pointerType === 'touch' && contentHeight > viewHeight;
    this.start(event, {
      start: (x, y) => {
        const [now_x, now_y] = this.pointer;
        if (can_scroll && Math.abs(now_y - y) > 1.5 * Math.abs(now_x - x)) return make_pan(block.workspace, x, y);
        const at = block.workspace.from_page(x, y);
        const grip: [number, number] = [at[0] - place[0], at[1] - place[1]];
        return new BlockDrag(workspace, () => copy_into(workspace, block, x, y, grip), { x, y, from_flyout: true });
      },
      click,
    });
  }

  /** Ends whatever is under way; what was dragged goes back to where it came from. */
  cancel() {
    const { drag, hold } = this;
    this.end();
    hold?.press.release?.();
    drag?.cancel();
  }

  /** Where a pasted block goes: to the pointer, or beside the original when the pointer is elsewhere. */
  get_paste_place(): [place: [number, number], is_move_to_default: boolean] {
    const [x, y] = this.pointer;
    const box = this.workspace.svg_root.getBoundingClientRect();
    const is_over = x > box.left && x < box.right && y > box.top && y < box.bottom;
    return [this.pointer, !is_over];
  }

  follow_view() {
    this.drag?.follow();
  }

  private end() {
    this.hold = undefined;
    this.drag = undefined;
    cancelAnimationFrame(this.scroll_frame);
    this.scroll_frame = 0;
    this.at_edge_since = undefined;
  }

  private move(event: PointerEvent) {
    const { hold } = this;
    const { clientX: x, clientY: y } = event;
    if (hold && event.pointerId !== hold.pointer_id) return;
    this.pointer = [x, y];
    if (!hold) return;
    if (event.pointerType === 'mouse' && event.buttons === 0) {
      // The button was let go where nobody could hear it.
      this.cancel();
      return;
    }
    if (!this.drag) {
      if (Math.hypot(x - hold.x, y - hold.y) < hold.distance) return;
      hold.press.release?.();
      this.drag = hold.press.start(hold.x, hold.y);
      if (!this.drag) {
        this.end();
        return;
      }
    }
    // First what looks at the page, then what changes it: otherwise the browser lays it out in between.
    this.scroll_at_edge();
    this.drag.move(x, y);
  }

  private release(event: PointerEvent) {
    const { hold, drag } = this;
    if (!hold || event.pointerId !== hold.pointer_id) return;
    this.end();
    if (drag) {
      drag.drop();
    } else {
      hold.press.release?.();
      hold.press.click();
    }
  }

  // What a press on the workspace means

  private press_workspace(event: PointerEvent) {
    const { workspace } = this;
    const target = event.target as Element;
    if (this.hold || event.button !== 0 || workspace.options.disable) return;
    // A panel of the page in the flyout is pressed for itself.
    if (target.closest('.blocklyFlyoutWidget')) return;
    widget_div.hide();
    workspace.toolbox?.close_by_itself();
    workspace.svg_root.focus({ preventScroll: true });
    const block = workspace.block_at(target);
    if (block) this.start(event, this.press_block(block, target));
    else this.start(event, this.press_background());
  }

  private press_block(block: BlockSvg, target: Element): Press {
    const { workspace } = this;
    // A shadow belongs to the block it sits in.
    let held = block;
    while (held.is_shadow() && held.parent_block) held = held.parent_block as BlockSvg;
    const { classList } = held.svg_group;
    classList.add('blocklyPressed');
    const can_move = held.movable && !workspace.options.readOnly;
    return {
      start: (x, y) =>
        can_move
          ? new BlockDrag(workspace, () => (held.make_drag_copy?.() as BlockSvg | undefined) ?? held, {
              x,
              y,
              from_flyout: false,
            })
          : this.press_background().start(x, y),
      click: () => {
        workspace.select(held);
        const field = find_pressed_field(block, target);
        if (field && block.editable && !workspace.options.readOnly) field.show_editor();
        else workspace.fire_ui(UIEventType.CLICK, undefined, undefined, held.id);
      },
      release: () => classList.remove('blocklyPressed'),
    };
  }

  private press_background(): Press {
    const { workspace } = this;
    return {
      start: (x, y) => make_pan(workspace, x, y),
      click: () => {
        workspace.select(null);
        workspace.fire_ui(UIEventType.CLICK);
      },
    };
  }

  private open_menu(event: MouseEvent) {
    event.preventDefault();
    const { workspace } = this;
    if (this.drag || workspace.options.disable || workspace.options.readOnly) return;
    // A long touch opens the menu: what it had begun is over.
    this.cancel();
    const block = workspace.block_at(event.target as Element);
    if (block) block.show_context_menu(event);
    else workspace.show_context_menu(event);
  }

  // Scrolling

  private wheel(event: WheelEvent) {
    if (scrolls_itself(event.target as Element)) return;
    event.preventDefault();
    widget_div.hide();
    const px = event.deltaMode === WheelEvent.DOM_DELTA_LINE ? 20 : 1;
    const [across, down] = event.shiftKey && !event.deltaX ? [event.deltaY, 0] : [event.deltaX, event.deltaY];
    const { x, y } = this.workspace.scroll_xy;
    this.workspace.scroll_within_content(x - across * px, y - down * px);
  }

  private scroll_at_edge() {
    if (this.scroll_frame) return;
    const speed = this.drag?.can_scroll() ? this.get_edge_speed() : { x: 0, y: 0 };
    if (speed.x === 0 && speed.y === 0) {
      this.at_edge_since = undefined;
      return;
    }
    this.scroll_frame = requestAnimationFrame((now) => {
      this.scroll_frame = 0;
      this.at_edge_since ??= now;
      const { x, y } = this.workspace.scroll_xy;
      if (now - this.at_edge_since >= PATIENCE) this.workspace.scroll_within_content(x + speed.x, y + speed.y);
      this.scroll_at_edge();
    });
  }

  private get_edge_speed() {
    const box = this.workspace.svg_root.getBoundingClientRect();
    const [x, y] = this.pointer;
    const towards = (before: number, after: number) => {
      const nearest = Math.min(before, after);
      if (nearest >= EDGE || nearest < 0) return 0;
      return (before < after ? 1 : -1) * FASTEST * (1 - nearest / EDGE) ** 2;
    };
    return { x: towards(x - box.left, box.right - x), y: towards(y - box.top, box.bottom - y) };
  }
}

/** The field that a press is meant for: the one under the pointer, or the one that fills its slot. */
export function find_pressed_field(block: BlockSvg | null, target: Element): Field | undefined {
  const field = field_at(target) ?? (block?.is_shadow() ? block.layout.fields[0]?.field : undefined);
  return field?.is_clickable() ? field : undefined;
}

/** Whether an element is in a scrolling part of a panel in the flyout. */
function scrolls_itself(element: Element) {
  const panel = element.closest('.blocklyFlyoutWidget');
  for (let at: Element | null = element; panel && at && at !== panel; at = at.parentElement) {
    if (at.scrollHeight > at.clientHeight && /auto|scroll/.test(getComputedStyle(at).overflowY)) return true;
  }
  return false;
}

/** A copy with ids of its own, its corner `grip` away from a point of the page. */
function copy_into(workspace: WorkspaceSvg, block: BlockSvg, x: number, y: number, grip: [number, number]) {
  const data = json.reset_element_ids(json.block_to_json(block));
  json.json_to_workspace(data, workspace);
  const copy = workspace.get_block_by_id(Object.keys(data.blocks)[0] ?? '') as BlockSvg;
  const at = workspace.from_page(x, y);
  copy.move_to(at[0] - grip[0], at[1] - grip[1]);
  return copy;
}

/** The workspace follows the hand. */
function make_pan(workspace: WorkspaceSvg, start_x: number, start_y: number): Drag {
  const from = workspace.scroll_xy;
  const { classList } = workspace.injection_div;
  classList.add('blocklyDragging');
  const drop = () => classList.remove('blocklyDragging');
  return {
    move: (x, y) => workspace.scroll_within_content(from.x + x - start_x, from.y + y - start_y),
    follow: () => {},
    can_scroll: () => false,
    drop,
    cancel: drop,
  };
}
