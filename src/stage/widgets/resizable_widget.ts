import type { Container, Graphics } from 'pixi.js';
import type { Point, Size } from '#document/project_document.ts';
import { DraggableWidget, on_press } from './draggable_widget.ts';
import { HANDLE_REACH, scale_handle } from './scale_handle.ts';

/** A draggable widget with a handle that scales its body. */
export abstract class ResizableWidget extends DraggableWidget {
  protected abstract readonly body: Container;
  /** The body's size at scale 1. */
  protected abstract get_body_size(): Size;
  /** How far the handle stands inside the body's lower right corner. */
  protected abstract get_handle_inset(): Point;
  protected abstract on_scaled(scale: number): void;
  private handle?: Graphics;
  private is_handle_visible = true;

  /** To be called when the body is there. */
  protected add_handle() {
    this.handle = scale_handle();
    this.handle.visible = this.is_handle_visible;
    on_press(this.handle, (event) =>
      this.follow(
        event,
        (point) => this.scale_to(point),
        () => this.on_scaled(this.get_scale().x),
      ),
    );
    this.container.addChild(this.handle);
    this.place_handle();
  }

  /** In a running program a press on it is for the actor below. */
  override set_draggable(draggable: boolean) {
    super.set_draggable(draggable);
    this.container.eventMode = draggable ? 'static' : 'none';
  }

  protected place_handle() {
    if (!this.handle) return;
    const { width, height } = this.get_body_size();
    const inset = this.get_handle_inset();
    const { x, y } = this.get_scale();
    // Of a widget in the stage's corner it would be outside.
    const room = this.get_room();
    this.handle.position.set(
      Math.min((width - inset.x) * x, room.width - HANDLE_REACH),
      Math.min((height - inset.y) * y, room.height - HANDLE_REACH),
    );
  }

  override show_at(place: Point) {
    super.show_at(place);
    this.place_handle();
  }

  /** The lower right corner is as far from the upper left one as the pointer. */
  private scale_to(point: Point) {
    const { width, height } = this.get_body_size();
    if (Math.abs(point.x) > this.app.width / 2 || Math.abs(point.y) > this.app.height / 2) return;
    const scale = Math.hypot(point.x - this.container.x, point.y - this.container.y) / Math.hypot(width, height);
    const room = this.get_room();
    this.set_scale(Math.min(scale, room.width / width, room.height / height));
  }

  set_scale(scale: number) {
    this.body.scale.set(scale);
    this.place_handle();
    this.emit('change', { scale: this.get_scale() });
  }

  get_scale(): Point {
    return { x: this.body.scale.x, y: this.body.scale.y };
  }

  set_scale_btn_visible(visible: boolean) {
    this.is_handle_visible = visible;
    if (this.handle) this.handle.visible = visible;
  }
}
