import { Sprite, Texture } from 'pixi.js';
import type { Placement } from './placement.ts';

/** An actor's image. Where it lies is worked out when somebody asks, however often a program has moved the actor. */
export class ActorSprite extends Sprite {
  private readonly placement: Placement;
  private is_moved = true;

  constructor(label: string, placement: Placement) {
    super({ texture: Texture.EMPTY, anchor: 0.5, label, eventMode: 'static' });
    this.placement = placement;
  }

  /** The placement is another one. */
  move() {
    this.is_moved = true;
    this._onUpdate();
  }

  override updateLocalTransform() {
    if (!this.is_moved) return;
    this.is_moved = false;
    const { x, y, rotation, scale_x, scale_y, pivot } = this.placement;
    const cos = Math.cos(rotation);
    const sin = Math.sin(rotation);
    const from_x = pivot.x * scale_x;
    const from_y = pivot.y * scale_y;
    this.localTransform.set(
      cos * scale_x,
      sin * scale_x,
      -sin * scale_y,
      cos * scale_y,
      x - from_x * cos + from_y * sin,
      y - from_x * sin - from_y * cos,
    );
  }
}
