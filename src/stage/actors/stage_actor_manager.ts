import type { Point } from '#document/project_document.ts';
import { ErrorMsg, Result } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { RotationType } from '../objects/pose.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { StageActor } from './stage_actor.ts';

type LoadActorOptions = {
  actor_id: string;
  parent_scene_id: string;
  position?: Point;
  scale?: Point;
  rotation?: number;
  rotation_type?: RotationType;
  visible?: boolean;
  group?: string;
};

export class StageActorManager {
  private readonly app: StageApp;
  private readonly data: StageDataCache;

  constructor(app: StageApp, data: StageDataCache) {
    this.app = app;
    this.data = data;
  }

  load_actor(options: LoadActorOptions): Result<StageActor> {
    const { actor_id, parent_scene_id, position, scale, rotation, rotation_type, visible, group } = options;
    if (this.data.actors.has(actor_id)) {
      return Result.error(`Actor ${actor_id} already exists. Please use new actor id`);
    }
    const scene = this.data.get_internal_scene(parent_scene_id);
    if (!scene) return Result.error(`Scene ${parent_scene_id} should be loaded before loading actor ${actor_id}`);
    const actor = new StageActor(actor_id, scene, this.app, this.data);
    if (position) actor.set_position(position.x, position.y);
    if (scale) actor.set_scale(scale.x, scale.y);
    if (rotation) actor.set_rotation(rotation);
    if (rotation_type) actor.set_rotation_type(rotation_type);
    if (visible !== undefined) actor.set_visible(visible);
    if (group !== undefined) actor.set_group(group);
    return Result.success(actor);
  }

  get_actor(id: string): Result<StageActor> {
    const actor = this.data.get_internal_actor(id);
    return actor ? Result.success(actor) : Result.error(`Cannot find actor ${id}`);
  }

  /** Scene by scene, each from the bottom up; with a group, only its members. */
  get_actor_ids(group?: string): string[] {
    return [...this.data.scenes.values()].flatMap((scene) => scene.get_actor_ids(group));
  }

  destroy_actor(id: string): ErrorMsg | undefined {
    const actor = this.data.get_internal_actor(id);
    if (!actor) return new ErrorMsg(`Cannot find actor ${id}`);
    actor.destroy();
    return undefined;
  }

  destroy_all_actors() {
    for (const actor of [...this.data.actors.values()]) actor.destroy();
  }
}
