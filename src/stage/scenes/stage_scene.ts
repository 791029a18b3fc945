import { Container } from 'pixi.js';
import type { StageActor } from '../actors/stage_actor.ts';
import { ErrorMsg } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import { PenLayer } from '../pen/pen_layer.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { SceneBackground } from './scene_background.ts';

/** One screen of the project, from below: its background, what pens have drawn, its actors. */
export class StageScene {
  readonly id: string;
  readonly container: Container;
  readonly background: SceneBackground;
  readonly pen_layer: PenLayer;
  /** What each actor is drawn in, the lowest first. */
  readonly actor_container = new Container({ label: 'actor_container', eventMode: 'passive' });
  private readonly data: StageDataCache;
  private brush_target?: StageActor;

  constructor(id: string, app: StageApp, data: StageDataCache) {
    this.id = id;
    this.data = data;
    this.background = new SceneBackground(id, app, data);
    this.pen_layer = new PenLayer(app);
    this.container = new Container({
      label: id,
      visible: false,
      children: [this.background.sprite, this.pen_layer.sprite, this.actor_container],
    });
    app.scene_container.addChild(this.container);
    data.scenes.set(id, this);
  }

  get_id() {
    return this.id;
  }

  get_background() {
    return this.background;
  }

  /** From the bottom up; with a group, only its members. */
  get_actor_ids(group?: string): string[] {
    const ids = this.actor_container.children.map(({ label }) => label);
    return group === undefined ? ids : ids.filter((id) => this.data.get_internal_actor(id)?.get_group() === group);
  }

  /** Shows the pen layer right above one actor. */
  set_brush_target(actor_id: string): ErrorMsg | undefined {
    const actor = this.data.get_internal_actor(actor_id, [this.id]);
    if (!actor) return new ErrorMsg(`Cannot find actor ${actor_id} in scene ${this.id}`);
    this.unset_brush_target();
    this.brush_target = actor;
    actor.wrapper.addChild(this.pen_layer.sprite);
    actor.add_listener('destroy', this.unset_brush_target);
    return undefined;
  }

  get_brush_target() {
    return this.brush_target;
  }

  /** Puts the pen layer back below all actors. */
  readonly unset_brush_target = () => {
    this.brush_target?.remove_listener('destroy', this.unset_brush_target);
    this.brush_target = undefined;
    this.container.addChildAt(this.pen_layer.sprite, 1);
  };

  destroy() {
    for (const id of this.get_actor_ids()) this.data.get_internal_actor(id)?.destroy();
    this.data.scenes.delete(this.id);
    this.pen_layer.destroy();
    this.background.destroy();
    this.container.destroy({ children: true });
  }
}
