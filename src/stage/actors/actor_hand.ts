import type { FederatedPointerEvent } from 'pixi.js';
import type { Point } from '#document/project_document.ts';
import { ClickTimer } from '../core/click_timer.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageActor } from './stage_actor.ts';

const POINTER_EVENTS = [
  'mousedown',
  'mouseup',
  'mouseupoutside',
  'mouseover',
  'mouseout',
  'rightclick',
  'touchstart',
  'touchend',
  'touchendoutside',
] as const;
type PointerEventName = (typeof POINTER_EVENTS)[number];

/** Lets an actor be taken by the hand, and tells of every pointer on it. */
export class ActorHand {
  is_draggable = true;
  private readonly actor: StageActor;
  private readonly app: StageApp;
  private readonly click_timer = new ClickTimer();
  /** Where the pointer was pressed, and the actor then; where the drag has put the actor last. */
  private drag?: { press: Point; origin: Point; placed: Point; stop: () => void };

  constructor(actor: StageActor, app: StageApp) {
    this.actor = actor;
    this.app = app;
    for (const name of POINTER_EVENTS) actor.sprite.on(name, (event) => this.on_pointer(name, event));
  }

  is_dragging() {
    return this.drag !== undefined;
  }

  private on_pointer(name: PointerEventName, event: FederatedPointerEvent) {
    if (name === 'mousedown' || name === 'touchstart') this.start_drag(event);
    else if (name === 'mouseup' || name === 'touchend') this.end_drag(event, true);
    else if (name === 'mouseupoutside' || name === 'touchendoutside') this.end_drag(event, false);
    this.fire(name);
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
    this.drag = {
      press: this.app.position_of(event),
      origin: this.actor.get_graph_position(),
      placed: this.actor.get_graph_position(),
      stop: () => {
        stop_following();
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

  private end_drag(event: FederatedPointerEvent, is_on_actor: boolean) {
    if (this.click_timer.release(event) && is_on_actor) this.fire('click');
    if (!this.drag) return;
    this.stop_drag();
    if (this.is_draggable) this.fire_drag('drag_end');
    this.app.render();
  }

  /** Lets go without a word: the actor stays where it is. */
  stop_drag() {
    this.drag?.stop();
    this.drag = undefined;
  }

  private readonly on_break = (target_id?: string) => {
    if (target_id === undefined || target_id === this.actor.id) this.stop_drag();
  };
}
