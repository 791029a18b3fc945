import { Sprite, Texture, VideoSource } from 'pixi.js';
import { keep_out_of_images } from '#stage/core/editing_marks.ts';
import type { StageCore } from '#stage/core/stage_core.ts';
import { play_camera } from '../camera_stream.ts';

const CONSTRAINTS = { facingMode: 'user', width: { min: 480, ideal: 640 }, height: { min: 360, ideal: 480 } };

/** The camera's image on the stage: mirrored, over the background and under the actors. */
export class CameraLayer {
  private readonly stage: StageCore;
  private alpha = 1;
  /** From the request for the camera until it is turned off. */
  private session?: { controller: AbortController; started: Promise<void> };
  private video?: HTMLVideoElement;

  constructor(stage: StageCore) {
    this.stage = stage;
  }

  /** Rejects when there is no camera. Being turned off meanwhile is no failure. */
  turn_on() {
    if (this.session) return this.session.started;
    const controller = new AbortController();
    const started = this.start(controller.signal).catch((error) => {
      if (controller.signal.aborted) return;
      this.turn_off();
      throw error;
    });
    this.session = { controller, started };
    return started;
  }

  turn_off() {
    this.session?.controller.abort();
    this.session = undefined;
    this.video = undefined;
  }

  set_alpha(alpha: number) {
    this.alpha = alpha;
  }

  /** Draws the image as it lies on the stage, `scale` pixels for each stage unit. False while there is none. */
  draw_frame(context: CanvasRenderingContext2D, scale: number) {
    if (!this.video) return false;
    const factor = this.cover_factor(this.video) * scale;
    context.setTransform(-factor, 0, 0, factor, context.canvas.width / 2, context.canvas.height / 2);
    context.drawImage(this.video, -this.video.videoWidth / 2, -this.video.videoHeight / 2);
    return true;
  }

  private cover_factor({ videoWidth, videoHeight }: HTMLVideoElement) {
    return Math.max(this.stage.app.width / videoWidth, this.stage.app.height / videoHeight);
  }

  private async start(signal: AbortSignal) {
    const video = document.createElement('video');
    await play_camera(video, signal, CONSTRAINTS);
    signal.throwIfAborted();
    this.video = video;
    const texture = new Texture({ source: new VideoSource({ resource: video, autoPlay: false }) });
    const sprite = new Sprite({ label: 'camera', texture, anchor: 0.5, eventMode: 'none' });
    // The clock's save makes a cover of the stage, unasked, which is published with the work.
    keep_out_of_images(sprite);
    const { data, scenes, app } = this.stage;
    const follow_scene = () => {
      const scene = data.get_internal_scene(scenes.get_current_scene() ?? '')?.container;
      if (scene && scene.children[1] !== sprite) scene.addChildAt(sprite, 1);
      const factor = this.cover_factor(video);
      sprite.scale.set(-factor, factor);
      sprite.alpha = this.alpha;
    };
    app.ticker.add(follow_scene);
    signal.addEventListener('abort', () => {
      app.ticker.remove(follow_scene);
      sprite.destroy();
      texture.destroy(true);
    });
  }
}
