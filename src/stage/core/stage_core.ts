import type { TickerCallback } from 'pixi.js';
import { StageActorManager } from '../actors/stage_actor_manager.ts';
import { StageAnimation } from '../animation/stage_animation.ts';
import { StageSceneManager } from '../scenes/stage_scene_manager.ts';
import { SharpDrawings } from '../textures/sharp_drawings.ts';
import { SpriteSheets } from '../textures/sprite_sheets.ts';
import { StageDataCache } from '../textures/stage_data_cache.ts';
import { TextureManager } from '../textures/texture_manager.ts';
import { type ScreenshotOptions, StageApp, type StageInitOptions } from './stage_app.ts';
import { StageEventBus } from './stage_event_bus.ts';

/** The stage without its widgets: what scenes, actors and the runtime's block functions need. */
export class StageCore {
  readonly events = new StageEventBus();
  readonly app = new StageApp(this.events);
  readonly data = new StageDataCache();
  readonly textures = new TextureManager(this.data);
  readonly sprite_sheets = new SpriteSheets(this.data, this.textures);
  readonly scenes = new StageSceneManager(this.app, this.data);
  readonly actors = new StageActorManager(this.app, this.data);
  readonly sharp_drawings = new SharpDrawings(this.app, this.data, this.scenes);
  readonly stage_animation = new StageAnimation(this.data);

  init(options: StageInitOptions) {
    return this.app.init(options);
  }

  render() {
    this.app.render();
  }

  /** Draws every frame, as long as a program runs. */
  start_rendering() {
    this.app.start_rendering();
  }

  stop_rendering() {
    this.app.stop_rendering();
  }

  get_view() {
    return this.app.get_view();
  }

  get_screenshot(options?: ScreenshotOptions) {
    return this.app.get_screenshot(options);
  }

  /** Red, green, blue and alpha of each stage unit, row by row. The part counts from the view's top left. */
  extract_pixels(x: number, y: number, width: number, height: number): Uint8ClampedArray {
    const canvas = this.extract_canvas(x, y, width, height);
    const pixels = canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height).data;
    return pixels ?? new Uint8ClampedArray();
  }

  extract_canvas(x: number, y: number, width: number, height: number) {
    return this.app.extract_canvas({ x, y, width, height });
  }

  resize(width: number, height: number) {
    this.app.resize(width, height);
  }

  /** Calls back before every frame that a running program draws. */
  add_rendering_update_listener(listener: TickerCallback<unknown>) {
    this.app.ticker.add(listener);
  }

  remove_rendering_update_listener(listener: TickerCallback<unknown>) {
    this.app.ticker.remove(listener);
  }

  destroy() {
    this.scenes.destroy_all_scenes();
    this.textures.destroy_all_textures();
    this.app.destroy();
  }
}
