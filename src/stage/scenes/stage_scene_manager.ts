import { ErrorMsg, Result } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { SceneTransition } from '../transitions/scene_transition.ts';
import { StageScene } from './stage_scene.ts';

/** The scenes of the stage, of which one shows. */
export class StageSceneManager {
  private readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly transition: SceneTransition;
  private transition_type = 'none';
  private current_scene?: string;
  /** The one that has come in last. */
  private entered_scene?: string;

  constructor(app: StageApp, data: StageDataCache) {
    this.app = app;
    this.data = data;
    this.transition = new SceneTransition(app);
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

  /** Differs from the current scene while that is on its way in: the scripts of this one still run. */
  get_entered_scene() {
    return this.entered_scene;
  }

  /** How the following scenes come in. */
  set_transition_type(type: string): ErrorMsg | undefined {
    if (type === 'distort' && !this.app.is_webgl()) return new ErrorMsg('Only WEBGL support distort transition');
    this.transition_type = type;
    return undefined;
  }

  /** Calls back when the scene has come in. Nothing happens when it is the current one already. */
  set_current_scene(id: string, on_complete?: () => void): ErrorMsg | undefined {
    const incoming = this.data.get_internal_scene(id);
    if (!incoming) return new ErrorMsg(`Cannot find scene ${id}`);
    if (this.current_scene === id) return undefined;
    const outgoing = this.data.get_internal_scene(this.current_scene ?? '');
    this.current_scene = id;
    const arrive = () => {
      this.entered_scene = id;
      this.set_one_scene_visible(id);
      on_complete?.();
    };
    if (outgoing) this.transition.set_transition(this.transition_type, outgoing, incoming, arrive);
    else arrive();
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
    this.transition.forget(scene);
    scene.destroy();
    if (this.current_scene === id) this.current_scene = undefined;
    return Result.success({ scene_ids: this.get_scene_ids() });
  }

  destroy_all_scenes() {
    this.transition.cancel();
    this.entered_scene = undefined;
    for (const scene of [...this.data.scenes.values()]) scene.destroy();
    this.current_scene = undefined;
  }
}
