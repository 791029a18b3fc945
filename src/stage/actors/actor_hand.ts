import type { FederatedPointerEvent } from 'pixi.js';
import type { Point } from '#document/project_document.ts';
import { ClickTimer } from '../core/click_timer.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageActor } from './stage_actor.ts';

const POINTER_EVENTS = [
  'mousedown',
  'mouseup',
  'mouseover',
  'mouseout',
  'rightclick',
  'touchstart',
  'touchend',
] as const;
type PointerEventName = (typeof POINTER_EVENTS)[number] | 'mouseupoutside' | 'touchendoutside';

/** What each pointer drags. Its drop is for nobody else, also where another actor lies over it. */
const dragged = new Map<number, ActorHand>();

/** Lets an actor be taken by the hand, and tells of every pointer on it. */
export class ActorHand {
  is_draggable = true;
  private readonly actor: StageActor;
  private readonly app: StageApp;
  private readonly click_timer = new ClickTimer();
  /** Where the pointer was pressed, and the actor then; where the drag has put the actor last. */
  private drag?: { press: Point; origin: Point; placed: Point; stop: () => void };
  /** Ends the wait for the release of each pointer that has pressed the actor. */
  private readonly presses = new Map<number, () => void>();

  constructor(actor: StageActor, app: StageApp) {
    this.actor = actor;
    this.app = app;
    for (const name of POINTER_EVENTS) actor.sprite.on(name, (event) => this.on_pointer(name, event));
  }

  is_dragging() {
    return this.drag !== undefined;
  }

  private on_pointer(name: PointerEventName, event: FederatedPointerEvent) {
    if (name === 'mousedown' || name === 'touchstart') {
      this.await_release(event, name === 'mousedown' ? 'mouseup' : 'touchend');
      this.start_drag(event);
    } else if (name === 'mouseup' || name === 'touchend') {
      if ((dragged.get(event.pointerId) ?? this) !== this) return;
      this.forget_press(event.pointerId);
      if (this.click_timer.release(event)) this.fire('click');
      this.end_drag();
    }
    this.fire(name);
  }

  /** The renderer tells of it only if nothing has come to be drawn with the actor meanwhile. */
  private await_release(event: FederatedPointerEvent, name: 'mouseup' | 'touchend') {
    const { pointerId } = event;
    this.forget_press(pointerId);
    const was_at = this.actor.point_test();
    const stop = this.app.follow_pointer(event, undefined, (release) => {
      this.presses.delete(pointerId);
      const is_drop = this.is_dragging();
      const place = release && this.app.point_at(release.clientX, release.clientY);
      // A running program may have moved the actor on from under the hand, which has hit it all the same.
      const has_moved_on =
        place && !is_drop && this.actor.is_on_show() && was_at(place) && !this.actor.point_test()(place);
      if (has_moved_on && this.click_timer.release({ nativeEvent: release })) this.fire('click');
      this.click_timer.cancel();
      this.end_drag();
      this.fire(is_drop || has_moved_on ? name : `${name}outside`);
    });
    this.presses.set(pointerId, stop);
  }

  private forget_press(pointer_id: number) {
    this.presses.get(pointer_id)?.();
    this.presses.delete(pointer_id);
  }

  private fire(name: PointerEventName | 'selected' | 'click') {
    this.app.events.fire(`actor:${name}`, { target_id: this.actor.id, data: undefined });
  }

  private fire_drag(step: 'drag_start' | 'drag_move' | 'update' | 'drag_end') {
    this.app.events.fire(`actor:${step}`, {
      target_id: this.actor.id,
      data: { position: this.actor.get_position() },
    });
  }

  private start_drag(event: FederatedPointerEvent) {
    this.click_timer.press(event);
    this.fire('selected');
    if (!this.is_draggable) return;
    this.stop_drag();
    const stop_following = this.app.follow_pointer(event, (point) => this.drag_to(point));
    this.app.events.add_listener('break', this.on_break);
    dragged.set(event.pointerId, this);
    this.drag = {
      press: this.app.position_of(event),
      origin: this.actor.get_graph_position(),
      placed: this.actor.get_graph_position(),
      stop: () => {
        stop_following();
        dragged.delete(event.pointerId);
        this.app.events.remove_listener('break', this.on_break);
      },
    };
    this.fire_drag('drag_start');
  }

  /** A pointer that has left the view moves the actor again when it is back. */
  private drag_to(point: Point) {
    const { width, height } = this.app;
    if (!this.drag || !this.is_draggable) return;
    if (Math.abs(point.x) > width / 2 || Math.abs(point.y) > height / 2) return;
    const { press, origin, placed } = this.drag;
    const now = this.actor.get_graph_position();
    // A running program may move the actor while it is held.
    origin.x += now.x - placed.x;
    origin.y += now.y - placed.y;
    this.drag.placed = { x: origin.x + (point.x - press.x), y: origin.y + (point.y - press.y) };
    this.actor.set_graph_position(this.drag.placed.x, this.drag.placed.y);
    this.app.render();
    this.fire_drag('drag_move');
    this.fire_drag('update');
  }

  private end_drag() {
    if (!this.drag) return;
    this.stop_drag();
    if (this.is_draggable) this.fire_drag('drag_end');
    this.app.render();
  }

  /** Lets go without a word: the actor stays where it is. */
  private stop_drag() {
    this.drag?.stop();
    this.drag = undefined;
  }

  /** The actor has gone. */
  release() {
    this.stop_drag();
    for (const stop of this.presses.values()) stop();
  }

  private readonly on_break = (target_id?: string) => {
    if (target_id === undefined || target_id === this.actor.id) this.stop_drag();
  };
}
