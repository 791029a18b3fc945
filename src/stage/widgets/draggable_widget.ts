import { EventEmitter } from 'eventemitter3';
import { Container, type FederatedPointerEvent } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import type { Point, Size } from '#document/project_document.ts';
import type { StageApp } from '../core/stage_app.ts';

type WidgetEvents = {
  drag_start: undefined;
  drag_end: undefined;
  change: { position?: Point; visible?: boolean; draggable?: boolean; scale?: Point; size?: Size };
  destroy: undefined;
};

export function on_press(object: Container, press: (event: FederatedPointerEvent) => void) {
  for (const name of ['mousedown', 'touchstart'] as const) object.on(name, press);
}

const clamp_between = (value: number, a: number, b: number) => clamp(value, Math.min(a, b), Math.max(a, b));

/** Something above the scenes that the hand can put elsewhere, but not out of the view. */
export abstract class DraggableWidget {
  readonly id: string;
  readonly container = new Container({ eventMode: 'static' });
  protected readonly app: StageApp;
  /** Where its position is: its middle, or its top left. */
  protected readonly is_origin_in_center: boolean = false;
  private readonly emitter = new EventEmitter();
  private position: Point = { x: 0, y: 0 };
  private is_draggable = true;
  private stop_following?: () => void;

  constructor(id: string, app: StageApp) {
    this.id = id;
    this.app = app;
    on_press(this.container, (event) => this.start_drag(event));
  }

  add_listener<Name extends keyof WidgetEvents>(name: Name, listener: (payload: WidgetEvents[Name]) => void) {
    this.emitter.on(name, listener);
  }

  remove_listener<Name extends keyof WidgetEvents>(name: Name, listener: (payload: WidgetEvents[Name]) => void) {
    this.emitter.off(name, listener);
  }

  protected emit<Name extends keyof WidgetEvents>(name: Name, payload: WidgetEvents[Name]) {
    this.emitter.emit(name, payload);
  }

  set_draggable(draggable: boolean) {
    this.is_draggable = draggable;
    this.emit('change', { draggable });
  }

  get_draggable() {
    return this.is_draggable;
  }

  set_visible(visible: boolean) {
    this.container.visible = visible;
    this.emit('change', { visible });
  }

  get_visible() {
    return this.container.visible;
  }

  get_size(): Size {
    return { width: this.container.width, height: this.container.height };
  }

  /** With y up. */
  set_position(x: number, y: number) {
    this.position = { x, y };
    this.show_at(this.position);
    this.emit('change', { position: { x, y } });
  }

  get_position(): Point {
    return { ...this.position };
  }

  /** Draws the widget at a place, with y up; its own position stays. */
  show_at({ x, y }: Point) {
    this.container.position.set(x, 0 - y);
  }

  get_shown_place(): Point {
    return { x: this.container.x, y: 0 - this.container.y };
  }

  /** From its upper left corner to the end of the stage. */
  protected get_room(): Size {
    return { width: this.app.width / 2 - this.container.x, height: this.app.height / 2 - this.container.y };
  }

  is_dragging() {
    return this.stop_following !== undefined;
  }

  private start_drag(event: FederatedPointerEvent) {
    if (!this.is_draggable || this.is_dragging()) return; // a handle or a scrollbar has taken the press
    const { x, y } = this.container;
    const move = (_: Point, moved: Point) => {
      const place = this.stay_in_view(x + moved.x, y + moved.y);
      this.set_position(place.x, 0 - place.y);
    };
    this.follow(event, move, () => {
      if (this.is_draggable) this.emit('drag_end', undefined);
    });
    this.emit('drag_start', undefined);
  }

  protected stay_in_view(x: number, y: number): Point {
    const size = this.get_size();
    const [right, bottom] = [this.app.width / 2, this.app.height / 2];
    const [before_x, before_y] = this.is_origin_in_center ? [size.width / 2, size.height / 2] : [0, 0];
    return {
      x: clamp_between(x, before_x - right, right - size.width + before_x),
      y: clamp_between(y, before_y - bottom, bottom - size.height + before_y),
    };
  }

  /**
   * Follows the pointer of a press until it is released, or until the stage asks everybody to let go: then nobody is told
   * of an end. Each move tells where the pointer is, with y down, and how far that is from the press.
   */
  protected follow(
    event: FederatedPointerEvent,
    on_move: (point: Point, moved: Point) => void,
    on_release: () => void,
  ) {
    this.let_go();
    const start = this.app.position_of(event);
    const stop = this.app.follow_pointer(
      event,
      (point) => {
        on_move(point, { x: point.x - start.x, y: point.y - start.y });
        this.app.render();
      },
      () => {
        this.let_go();
        on_release();
      },
    );
    this.app.events.add_listener('break', this.on_break);
    this.stop_following = () => {
      stop();
      this.app.events.remove_listener('break', this.on_break);
    };
  }

  private let_go() {
    this.stop_following?.();
    this.stop_following = undefined;
  }

  private readonly on_break = (target_id?: string) => {
    if (target_id === undefined || target_id === this.id) this.let_go();
  };

  destroy() {
    this.emit('destroy', undefined);
    this.let_go();
    this.container.destroy({ children: true, context: true });
  }
}
