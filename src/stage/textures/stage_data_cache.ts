import type { Texture } from 'pixi.js';
import type { StageActor } from '../actors/stage_actor.ts';
import type { StageScene } from '../scenes/stage_scene.ts';
import { shape_of } from './texture_shape.ts';

/** Everything on the stage by its id. */
export class StageDataCache {
  /** In drawing order, the lowest first. */
  readonly scenes = new Map<string, StageScene>();
  readonly actors = new Map<string, StageActor>();
  readonly textures = new Map<string, Texture>();

  get_texture(id: string) {
    return this.textures.get(id);
  }

  get_texture_shape(id: string) {
    const texture = this.textures.get(id);
    return texture && shape_of(texture);
  }

  get_internal_scene(id: string) {
    return this.scenes.get(id);
  }

  /** With scenes, only an actor of one of them. */
  get_internal_actor(id: string, scene_ids?: string[]) {
    const actor = this.actors.get(id);
    return actor && (!scene_ids || scene_ids.includes(actor.get_parent_scene().get_id())) ? actor : undefined;
  }

  /** A scene, else an actor. */
  get_target(id: string) {
    return this.scenes.get(id) ?? this.actors.get(id);
  }
}
