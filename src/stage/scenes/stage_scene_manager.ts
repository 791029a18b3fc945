import { ErrorMsg, Result } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageData } from '../textures/stage_data.ts';
import { StageScene } from './stage_scene.ts';

/** The scenes of the stage, of which one shows. */
export class StageSceneManager {
  private readonly app: StageApp;
  private readonly data: StageData;
  private current_scene?: string;

  constructor(app: StageApp, data: StageData) {
    this.app = app;
    this.data = data;
    for (const move of ['mousemove', 'touchmove'] as const) {
      app.events.add_listener(`stage:${move}`, () => {
        if (this.current_scene) app.events.fire(`scene:${move}`, { target_id: this.current_scene, data: undefined });
      });
    }
  }

  /** The new scene is hidden until it is made the current one. */
  load_scene(id: string, texture_id?: string): Result<StageScene> {
    if (this.data.scenes.has(id)) return Result.error(`Scene ${id} already exists. Please use new scene id`);
    if (texture_id !== undefined && !this.data.get_texture(texture_id)) {
      return Result.error(`Cannot find texture ${texture_id}. Please load texture first`);
    }
    const scene = new StageScene(id, this.app, this.data);
    if (texture_id !== undefined) scene.background.set_texture(texture_id);
    return Result.success(scene);
  }

  get_scene(id: string): Result<StageScene> {
    const scene = this.data.get_internal_scene(id);
    return scene ? Result.success(scene) : Result.error(`Cannot find scene ${id}`);
  }

  /** In drawing order. */
  get_scene_ids() {
    return [...this.data.scenes.keys()];
  }

  get_current_scene() {
    return this.current_scene;
  }

  /** Nothing happens when the scene is the current one already. */
  set_current_scene(id: string, on_complete?: () => void): ErrorMsg | undefined {
    if (!this.data.scenes.has(id)) return new ErrorMsg(`Cannot find scene ${id}`);
    if (this.current_scene === id) return undefined;
    this.current_scene = id;
    this.set_one_scene_visible(id);
    on_complete?.();
    return undefined;
  }

  set_one_scene_visible(id: string) {
    for (const scene of this.data.scenes.values()) scene.container.visible = scene.id === id;
    this.app.events.fire('scene:current_scene_changed', id);
  }

  /** Gives the scenes that are left. */
  destroy_scene(id: string): Result<{ scene_ids: string[] }> {
    const scene = this.data.get_internal_scene(id);
    if (!scene) return Result.error(`Cannot find scene ${id}`);
    scene.destroy();
    if (this.current_scene === id) this.current_scene = undefined;
    return Result.success({ scene_ids: this.get_scene_ids() });
  }

  destroy_all_scenes() {
    for (const scene of [...this.data.scenes.values()]) scene.destroy();
    this.current_scene = undefined;
  }
}
