import type { Point } from '#document/project_document.ts';
import { ErrorMsg } from '#stage/core/result.ts';
import type { StageCore } from '#stage/core/stage_core.ts';
import type { DebugDraw } from './engine/debug_draw.ts';
import type { SceneWorld } from './engine/scene_world.ts';

/** Keeps at most one world for each scene, for the length of a run. The engine is loaded by `init`. */
export class PhysicsManager {
  readonly stage: StageCore;
  private readonly get_mouse_data: () => Point;
  private readonly world_list = new Map<string, SceneWorld>();
  private engine?: { SceneWorld: typeof SceneWorld };
  private debug_draw?: DebugDraw;
  /** The one that the debug overlay shows. */
  private latest_world?: SceneWorld;

  constructor(stage: StageCore, get_mouse_data: () => Point) {
    this.stage = stage;
    this.get_mouse_data = get_mouse_data;
  }

  /** With `debug`, the simulation's own shapes are drawn over the stage. */
  async init(debug = false) {
    this.engine ??= await import('./engine/scene_world.ts');
    if (!debug || this.debug_draw) return;
    const { DebugDraw } = await import('./engine/debug_draw.ts');
    this.debug_draw = DebugDraw.create(this.stage.get_view(), this.stage.app);
    this.stage.add_rendering_update_listener(() => this.debug_draw?.draw(this.latest_world));
  }

  /** Nothing before the engine has loaded, or for a scene that is not on the stage. */
  create_world(scene_id: string): SceneWorld | undefined {
    if (!this.engine || !this.stage.data.get_internal_scene(scene_id)) return undefined;
    this.world_list.set(scene_id, new this.engine.SceneWorld(this.stage, this.get_mouse_data));
    return this.get_world(scene_id);
  }

  get_world(scene_id: string): SceneWorld | undefined {
    const world = this.world_list.get(scene_id);
    this.latest_world = world ?? this.latest_world;
    return world;
  }

  get_all_worlds(): SceneWorld[] {
    return [...this.world_list.values()];
  }

  destroy_world(scene_id: string): ErrorMsg | undefined {
    const world = this.world_list.get(scene_id);
    if (!world) return new ErrorMsg(`Can not find world with id ${scene_id}`);
    this.world_list.delete(scene_id);
    world.destroy();
    if (this.latest_world === world) this.latest_world = undefined;
    this.debug_draw?.draw(this.latest_world);
    return undefined;
  }

  destroy_all_worlds() {
    for (const scene_id of this.world_list.keys()) this.destroy_world(scene_id);
  }
}
