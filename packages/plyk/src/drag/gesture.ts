/**
 * The one pointer state machine of a workspace: nothing, pressed, dragging. What a press turns into is decided when the
 * pointer has moved a few px; until then it is a click.
 */

import type { BlockSvg } from '../drawing/view.ts';
import type { NoteSvg } from '../notes/note_svg.ts';
import { widget_div } from '../page/widget_div.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { EdgeScroll } from './edge_scroll.ts';

/** What moves with the pointer: a stack of blocks, a note, the workspace itself. Places are in px of the page. */
export interface Drag {
  readonly element?: BlockSvg | NoteSvg;
  move(x: number, y: number): void;
  /** The workspace scrolled or zoomed below the pointer. */
  follow?(): void;
  /** Whether the workspace scrolls when the pointer comes near its edge. */
  can_scroll?(): boolean;
  drop(): void;
  cancel(): void;
}

/** What a press may become. */
export type Press = {
  /** The pointer was pressed at a point and has gone some way since. */
  start: (x: number, y: number, way: [dx: number, dy: number]) => Drag;
  click: () => void;
  /** Called before either of the two, and when neither follows. */
  release?: () => void;
};

/** How far a pointer may tremble in a click. */
const START_DISTANCE: Record<string, number> = { mouse: 4, pen: 6, touch: 8 };
const MAIN_BUTTON = 1;

type Hold = {
  press: Press;
  pointer_id: number;
  x: number;
  y: number;
  pointer_type: string;
  has_menu: boolean;
};

export class Gesture {
  private readonly workspace: WorkspaceSvg;
  private readonly edge_scroll: EdgeScroll;
  private hold: Hold | undefined;
  private drag: Drag | undefined;
  private pointer: [number, number] = [0, 0];
  private readonly ended = new AbortController();

  constructor(workspace: WorkspaceSvg) {
    this.workspace = workspace;
    this.edge_scroll = new EdgeScroll(workspace);
    // On the window and before all others, so that nothing is lost when the pointer leaves the editor.
    const options = { signal: this.ended.signal, capture: true };
    window.addEventListener('pointermove', (event) => this.move(event), options);
    window.addEventListener('pointerup', (event) => this.release(event), options);
    window.addEventListener('pointercancel', (event) => this.is_held_by(event) && this.cancel(), options);
    window.addEventListener('contextmenu', (event) => this.meet_menu(event), options);
  }

  dispose() {
    this.cancel();
    this.ended.abort();
  }

  get is_under_way() {
    return this.hold !== undefined;
  }

  /** Whether something is in the hand: a block or a note. */
  get is_dragging_block() {
    return this.target_block !== null;
  }

  get target_block(): BlockSvg | NoteSvg | null {
    return this.drag?.element ?? null;
  }

  /** Whether a press begins something. Further fingers and buttons mean nothing until the first is lifted. */
  is_free_for({ button, isPrimary, pointerType }: PointerEvent) {
    // Another first finger: a dialog or the system has swallowed the end of the last one.
    if (isPrimary && this.hold?.pointer_type === pointerType) this.cancel();
    return button === 0 && !this.hold;
  }

  /** Begins to watch a press. */
  start(event: PointerEvent, press: Press) {
    if (!this.is_free_for(event)) return;
    const { pointerId: pointer_id, pointerType: pointer_type, clientX: x, clientY: y } = event;
    this.hold = { press, pointer_id, pointer_type, x, y, has_menu: false };
  }

  /** Ends whatever is under way; what was dragged goes back to where it came from. */
  cancel() {
    const { drag, hold } = this;
    this.end();
    if (drag) drag.cancel();
    else hold?.press.release?.();
  }

  /** Where a pasted block goes: to the pointer, or beside the original when the pointer is elsewhere. */
  get_paste_place(): [place: [number, number], is_move_to_default: boolean] {
    const [x, y] = this.pointer;
    const box = this.workspace.svg_root.getBoundingClientRect();
    const is_over = x > box.left && x < box.right && y > box.top && y < box.bottom;
    return [this.pointer, !is_over];
  }

  follow_view() {
    this.drag?.follow?.();
  }

  private end() {
    this.hold = undefined;
    this.drag = undefined;
    this.edge_scroll.stop();
  }

  private is_held_by({ pointerId }: PointerEvent) {
    return this.hold?.pointer_id === pointerId;
  }

  private move(event: PointerEvent) {
    const { hold } = this;
    if (hold && !this.is_held_by(event)) return;
    const { clientX: x, clientY: y, buttons } = event;
    this.pointer = [x, y];
    if (!hold) return;
    if (event.pointerType === 'mouse' && !(buttons & MAIN_BUTTON)) {
      // With another button still down there is no other word of it. With none, it was let go where nobody could hear.
      if (buttons) this.release(event);
      else this.cancel();
      return;
    }
    if (!this.drag) {
      const way: [number, number] = [x - hold.x, y - hold.y];
      if (Math.hypot(...way) < (START_DISTANCE[hold.pointer_type] ?? 0)) return;
      hold.press.release?.();
      if (hold.has_menu) widget_div.hide();
      this.drag = hold.press.start(hold.x, hold.y, way);
      // The hand stays closed wherever it goes, and nothing that it passes takes notice.
      this.workspace.injection_div.setPointerCapture(event.pointerId);
    }
    // First what looks at the page, then what changes it: otherwise the browser lays it out in between.
    if (this.drag.can_scroll?.()) this.edge_scroll.point_at(x, y);
    else this.edge_scroll.stop();
    this.drag.move(x, y);
  }

  private release(event: PointerEvent) {
    const { hold, drag } = this;
    if (!hold || !this.is_held_by(event)) return;
    this.end();
    if (drag) {
      drag.drop();
    } else {
      hold.press.release?.();
      if (!hold.has_menu) hold.press.click();
    }
  }

  /** A press gives way to a menu, a drag goes on without one. A finger that opened it by resting may still drag. */
  private meet_menu(event: MouseEvent) {
    if (this.drag) {
      event.preventDefault();
      event.stopPropagation();
    } else if (this.hold?.pointer_type === 'touch') {
      this.hold.has_menu = true;
    } else {
      this.cancel();
    }
  }
}
