import type { Texture } from 'pixi.js';
import type { Placement } from '#stage/actors/placement.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { RotationType } from '#stage/objects/pose.ts';
import type { BodyForm } from './body_form.ts';
import { m_to_px, px_to_m } from './physics_constants.ts';

/** Keeps an actor and its body in the same place and shape, whichever of them was changed. */
export class ActorSync {
  private readonly actor: StageActor;
  /** The actor as it was when both last agreed. */
  private readonly seen: Placement;
  private seen_texture: Texture;

  constructor(actor: StageActor) {
    this.actor = actor;
    this.seen = { ...actor.placement };
    this.seen_texture = actor.sprite.texture;
  }

  /** Gives the body what scripts have done to the actor. Tells whether there was anything. */
  pull(form: BodyForm, with_position: boolean): boolean {
    const { placement: now, sprite } = this.actor;
    const { seen } = this;
    const is_moved = with_position && (now.x !== seen.x || now.y !== seen.y);
    const is_turned = now.rotation !== seen.rotation;
    const is_reshaped =
      sprite.texture !== this.seen_texture ||
      now.scale_x !== seen.scale_x ||
      now.scale_y !== seen.scale_y ||
      now.pivot.x !== seen.pivot.x ||
      now.pivot.y !== seen.pivot.y;
    if (!is_moved && !is_turned && !is_reshaped) return false;
    if (is_reshaped) form.init();
    else {
      if (is_moved) form.set_position({ x: px_to_m(now.x), y: px_to_m(now.y) });
      if (is_turned) form.set_rotation(now.rotation);
    }
    Object.assign(seen, now);
    this.seen_texture = sprite.texture;
    return true;
  }

  /** Puts the actor where the simulation has taken its body. */
  push(form: BodyForm) {
    const { actor, seen } = this;
    const position = form.get_position();
    const [x, y] = [m_to_px(position.x), m_to_px(position.y)];
    if (x !== actor.placement.x || y !== actor.placement.y) actor.set_graph_position(x, y);
    const angle = form.get_rotation();
    if (angle !== seen.rotation && actor.get_rotation_type() === RotationType.ALL) actor.set_rotation(0 - angle);
    seen.x = x;
    seen.y = y;
    seen.rotation = actor.placement.rotation;
  }
}
