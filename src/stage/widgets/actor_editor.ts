import { Container, Graphics, Rectangle, Sprite } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import type { Point } from '#document/project_document.ts';
import { cursors } from '#ui_kit/icons/cursors.ts';
import { to_stage } from '../actors/placement.ts';
import type { StageActor } from '../actors/stage_actor.ts';
import { keep_out_of_images } from '../core/editing_marks.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { ActorFrame } from './actor_frame.ts';
import { on_press } from './draggable_widget.ts';
import { show_icon } from './stage_icons.ts';

/** In pixels of the page, however large the stage is shown there. */
export const BUTTON_SIZE = 24;
const TOUCH_SIZE = 44;
/** So small a frame has its buttons beside it. */
const MIN_FRAME = 56;
const ACCENT = '#FF7B2E';
/** An actor of no size at all could not be pulled larger again. */
const MIN_SCALE = 0.01;

const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y);
const direction = (from: Point, to: Point) => Math.atan2(to.y - from.y, to.x - from.x);

/** The frame around the selected actor, with buttons to scale and turn it, and a menu. */
export class ActorEditor {
  private readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly frame = new ActorFrame(
    (outline, width, height) => this.draw(outline, width, height),
    () => {
      this.buttons.visible = this.centre_mark.visible = false;
    },
  );
  private readonly scale_btn = this.make_button('scale_btn_', cursors.scale);
  private readonly rotation_btn = this.make_button('rotation_btn', cursors.rotate);
  private readonly menu_btn = this.make_button('menu_btn', 'pointer');
  private readonly buttons = new Container({ children: [this.scale_btn, this.rotation_btn, this.menu_btn] });
  private readonly centre_mark = new Graphics({ eventMode: 'static', cursor: cursors.move, visible: false });
  private are_buttons_visible = true;
  private stop_following?: () => void;

  constructor(app: StageApp, data: StageDataCache) {
    this.app = app;
    this.data = data;
    this.buttons.visible = false;
    this.frame.container.eventMode = 'none';
    for (const mark of [this.buttons, this.centre_mark]) keep_out_of_images(mark);
    app.root.addChild(this.frame.container, this.buttons, this.centre_mark);
    this.on_drag(this.scale_btn, 'editor_scale_btn:drag_end', scale_actor);
    this.on_drag(this.rotation_btn, 'editor_rotate_btn:drag_end', turn_actor);
    this.on_drag(this.centre_mark, 'editor_rotation_center:drag_end', (actor) => ({ x, y }) => {
      actor.set_pivot_by_stage_point(x, 0 - y);
    });
    this.menu_btn.on('pointertap', () => this.open_menu());
  }

  get_target_id() {
    return this.frame.get_actor()?.id;
  }

  get_displayed() {
    return this.frame.get_actor() !== undefined;
  }

  set_target_actor(id: string) {
    const actor = this.data.get_internal_actor(id);
    if (!actor) return;
    if (actor !== this.frame.get_actor()) this.toggle_pivot_mode(false);
    this.frame.follow(actor);
    this.frame.update();
    this.app.events.fire('editor:shown', { target_id: id, data: undefined });
  }

  /** To be called when the view has another size in the page. */
  update() {
    this.frame.update();
  }

  hide() {
    this.stop_drag();
    this.frame.hide();
  }

  get_is_dragging() {
    return this.stop_following !== undefined;
  }

  set_btns_visible(visible: boolean) {
    this.are_buttons_visible = visible;
    this.frame.update();
  }

  /** In this mode the point that the actor turns around can be moved. */
  toggle_pivot_mode(on: boolean) {
    this.centre_mark.visible = on;
    this.frame.update();
  }

  get_is_in_pivot_mode() {
    return this.centre_mark.visible;
  }

  private make_button(icon: string, cursor: string) {
    const button = new Sprite({ anchor: 0.5, eventMode: 'static', cursor });
    void show_icon(button, icon, BUTTON_SIZE, () => {
      this.frame.update();
      this.app.render();
    });
    return button;
  }

  /** Lets a handle change the actor; the end of the drag is told under the event's name. */
  private on_drag(
    handle: Container,
    event_name: 'editor_scale_btn:drag_end' | 'editor_rotate_btn:drag_end' | 'editor_rotation_center:drag_end',
    start: (actor: StageActor, from: Point) => (to: Point) => void,
  ) {
    on_press(handle, (event) => {
      const actor = this.frame.get_actor();
      if (!actor) return;
      this.stop_drag();
      const change = start(actor, this.app.position_of(event));
      const stop = this.app.follow_pointer(
        event,
        (point) => {
          change(point);
          this.app.render();
          const data = { position: actor.get_position(), scale: actor.get_scale(), rotation: actor.get_rotation() };
          this.app.events.fire('actor:update', { target_id: actor.id, data });
        },
        () => {
          this.stop_drag();
          this.app.events.fire(event_name, { target_id: actor.id, data: undefined });
        },
      );
      this.app.events.add_listener('break', this.on_break);
      this.stop_following = () => {
        stop();
        this.app.events.remove_listener('break', this.on_break);
      };
    });
  }

  private readonly on_break = (target_id?: string) => {
    if (target_id === undefined || target_id === this.get_target_id()) this.stop_drag();
  };

  private stop_drag() {
    this.stop_following?.();
    this.stop_following = undefined;
  }

  private open_menu() {
    const target_id = this.get_target_id();
    if (target_id === undefined) return;
    const { x, y } = this.menu_btn.position;
    this.app.events.fire('editor_menu_btn:selected', { target_id, data: { position: { x, y: 0 - y } } });
  }

  private draw(outline: Graphics, width: number, height: number) {
    const actor = this.frame.get_actor();
    if (!actor) return;
    const pixel = this.app.get_theatre_panel_scale();
    draw_outline(outline, width, height, pixel);

    this.buttons.visible = this.are_buttons_visible && !this.get_is_in_pivot_mode() && actor.get_visible();
    const [right, bottom] = [width, height].map((side) => Math.max(side, MIN_FRAME * pixel) / 2) as [number, number];
    const place = to_stage({ ...actor.placement, ...actor.get_graph_center(), scale_x: 1, scale_y: 1, pivot: ORIGIN });
    const centre = actor.get_graph_center();
    place_button(this.app, this.rotation_btn, place({ x: -right, y: -bottom }), centre);
    place_button(this.app, this.menu_btn, place({ x: right, y: -bottom }), centre);
    place_button(this.app, this.scale_btn, place({ x: right, y: bottom }), centre);
    this.draw_centre_mark(actor.get_graph_position(), pixel);
  }

  private draw_centre_mark({ x, y }: Point, pixel: number) {
    const arm = 11 * pixel;
    const cross = () => this.centre_mark.moveTo(-arm, 0).lineTo(arm, 0).moveTo(0, -arm).lineTo(0, arm);
    this.centre_mark
      .clear()
      .circle(0, 0, 7 * pixel)
      .fill({ color: '#fff', alpha: 0.7 });
    cross()
      .circle(0, 0, 7 * pixel)
      .stroke({ width: 4 * pixel, color: '#fff' });
    cross()
      .circle(0, 0, 7 * pixel)
      .stroke({ width: 2 * pixel, color: ACCENT });
    const side = TOUCH_SIZE * pixel;
    this.centre_mark.hitArea = new Rectangle(-side / 2, -side / 2, side, side);
    this.centre_mark.position.set(x, y);
  }
}

export function draw_outline(outline: Graphics, width: number, height: number, pixel: number) {
  outline
    .rect(-width / 2, -height / 2, width, height)
    .stroke({ width: 3.5 * pixel, color: '#fff', alpha: 0.9 })
    .rect(-width / 2, -height / 2, width, height)
    .stroke({ width: 1.5 * pixel, color: ACCENT });
}

/**
 * A button stays within reach when its corner is outside the view. Fingers find it also beside its image, but only on the
 * side away from the frame's centre: what the frame holds is small at times, and is to be taken itself.
 */
export function place_button(app: StageApp, button: Sprite, { x, y }: Point, centre: Point) {
  const pixel = app.get_theatre_panel_scale();
  const [right, bottom] = [app.width, app.height].map((side) => (side - BUTTON_SIZE * pixel) / 2);
  button.position.set(clamp(x, -(right ?? 0), right ?? 0), clamp(y, -(bottom ?? 0), bottom ?? 0));
  button.setSize(BUTTON_SIZE * pixel);
  const { width, height } = button.texture;
  const side = navigator.maxTouchPoints > 0 ? TOUCH_SIZE / BUTTON_SIZE : 1;
  const start = (is_after_centre: boolean) => (is_after_centre ? -0.5 : 0.5 - side);
  button.hitArea = new Rectangle(
    start(x > centre.x) * width,
    start(y > centre.y) * height,
    side * width,
    side * height,
  );
}

const ORIGIN: Point = { x: 0, y: 0 };

/** The actor grows as the pointer goes away from the point that it stands on. */
function scale_actor(actor: StageActor, from: Point) {
  const start = actor.get_scale();
  const position = actor.get_graph_position();
  // A handle right on that point has no distance to go by.
  const origin = distance(position, from) > BUTTON_SIZE ? position : actor.get_graph_center();
  const length = Math.max(distance(origin, from), 1);
  return (to: Point) => {
    const factor = distance(origin, to) / length;
    actor.set_scale(Math.max(start.x * factor, MIN_SCALE), Math.max(start.y * factor, MIN_SCALE));
  };
}

function turn_actor(actor: StageActor, from: Point) {
  const start = actor.get_rotation();
  const position = actor.get_graph_position();
  const start_direction = direction(position, from);
  return (to: Point) => actor.set_rotation(start - direction(position, to) + start_direction);
}
