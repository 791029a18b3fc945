import type { StageApp } from '../core/stage_app.ts';
import type { StageScene } from '../scenes/stage_scene.ts';
import type { StageSceneManager } from '../scenes/stage_scene_manager.ts';
import { share_pixels } from './share_pixels.ts';
import type { StageDataCache } from './stage_data_cache.ts';
import { VectorSource } from './vector_source.ts';

/** A size that stays so long (ms) has settled. */
const CHECK_AFTER = 250;
/** For all drawings together. Each pixel takes 4 bytes here and 5 on the graphics card. */
const MAX_PIXELS = 16_000_000;
/** What one frame can spare (ms); the other drawings wait for the next. */
const MAX_TIME = 8;
/** A drawing that is so much too coarse or fine still looks sharp. */
const TOLERANCE = 0.1;

/** Draws vector drawings again in the size at which they stand on the stage. */
export class SharpDrawings {
  private readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly scenes: StageSceneManager;
  private next_check?: ReturnType<typeof setTimeout>;
  private last_seen = new Map<VectorSource, number>();

  constructor(app: StageApp, data: StageDataCache, scenes: StageSceneManager) {
    this.app = app;
    this.data = data;
    this.scenes = scenes;
    // Whatever changes a size draws a frame.
    app.scene_container.onRender = () => this.check_soon();
  }

  private check_soon(delay = CHECK_AFTER) {
    this.next_check ??= setTimeout(() => this.check(), delay);
  }

  private check() {
    this.next_check = undefined;
    const before = this.last_seen;
    this.last_seen = share_pixels(this.shown_densities(), MAX_PIXELS);
    const end = performance.now() + MAX_TIME;
    for (const [drawing, density] of this.last_seen) {
      if (Math.abs(density / drawing.resolution - 1) < TOLERANCE || drawing.is_drawn_at(density)) continue;
      if (before.get(drawing) !== density) {
        this.check_soon();
        continue;
      }
      drawing.draw_at(density);
      this.app.render();
      if (performance.now() > end) {
        this.check_soon(0);
        return;
      }
    }
  }

  /** How many pixels of the view each drawing needs for one of its own: in the current scene, and in the others. */
  private shown_densities() {
    const { app, data } = this;
    const [here, elsewhere] = [new Map<VectorSource, number>(), new Map<VectorSource, number>()];
    const see = (densities: typeof here, texture_id: string, scale: { x: number; y: number }) => {
      const source = data.get_texture(texture_id)?.source;
      if (!(source instanceof VectorSource)) return;
      const density = app.image_density * Math.max(Math.abs(scale.x), Math.abs(scale.y));
      if (density > (densities.get(source) ?? 0)) densities.set(source, density);
    };
    const current = this.scenes.get_current_scene();
    const densities_of = (scene: StageScene) => (scene.id === current ? here : elsewhere);
    for (const scene of data.scenes.values()) {
      see(densities_of(scene), scene.background.get_texture_id(), scene.background.sprite.tileScale);
    }
    for (const actor of data.actors.values()) {
      const scale = actor.get_scale();
      for (const id of actor.get_texture_ids()) see(densities_of(actor.parent_scene), id, scale);
    }
    return [here, elsewhere];
  }
}
