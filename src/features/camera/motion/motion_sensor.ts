import type { StageCore } from '#stage/core/stage_core.ts';
import { create_snapshot_context } from '../camera_stream.ts';
import type { CameraLayer } from './camera_layer.ts';
import { CameraMotionDetector, FRAME_HEIGHT, FRAME_WIDTH, type Motion, type Region } from './motion_detector.ts';

/** In ms: frames are taken no more often, however many blocks ask. */
const CACHE_TIMEOUT = 48;
/** Up to this amount the direction stays as it was. */
const MIN_AMOUNT = 10;
const STILL: Motion = { amount: 0, direction: 0 };

/** The motion that the camera sees over an actor, or over the whole stage, during one run. */
export class CameraMotionSensor {
  private readonly stage: StageCore;
  private readonly camera: CameraLayer;
  private readonly detector = new CameraMotionDetector();
  private readonly context = create_snapshot_context(FRAME_WIDTH, FRAME_HEIGHT);
  private frame_time = -Infinity;
  /** By target: its latest motion, and the time of the frame that showed it. */
  private readonly measured = new Map<string, Motion & { time: number }>();

  constructor(stage: StageCore, camera: CameraLayer) {
    this.stage = stage;
    this.camera = camera;
  }

  /** `target` is "stage" or the id of an entity. */
  get_motion(target: string): Motion {
    const { width, height } = this.stage.app;
    const scale = Math.min(FRAME_WIDTH / width, FRAME_HEIGHT / height);
    if (performance.now() - this.frame_time > CACHE_TIMEOUT) {
      if (!this.camera.draw_frame(this.context, scale)) return STILL;
      this.detector.add_frame(this.context.getImageData(0, 0, FRAME_WIDTH, FRAME_HEIGHT).data);
      this.frame_time = performance.now();
    }
    const last = this.measured.get(target);
    if (last?.time === this.frame_time) return last;
    const region = this.region_of(target, scale);
    const { amount, direction } = region ? this.detector.measure(region) : STILL;
    const motion = { amount, direction: amount > MIN_AMOUNT ? direction : (last?.direction ?? 0) };
    this.measured.set(target, { ...motion, time: this.frame_time });
    return motion;
  }

  private region_of(target: string, scale: number): Region | undefined {
    const { app, data } = this.stage;
    const actor = data.get_internal_actor(target);
    if (!actor && target !== 'stage' && !data.get_internal_scene(target)) return undefined;
    const [x, y] = [app.width / 2, app.height / 2];
    const { min_x, min_y, max_x, max_y } = actor?.get_bounds() ?? { min_x: -x, min_y: -y, max_x: x, max_y: y };
    const is_on_actor = actor?.point_test();
    const [centre_x, centre_y] = [FRAME_WIDTH / 2, FRAME_HEIGHT / 2];
    return {
      left: centre_x + min_x * scale,
      top: centre_y + min_y * scale,
      right: centre_x + max_x * scale,
      bottom: centre_y + max_y * scale,
      covers: (x, y) => !is_on_actor || is_on_actor({ x: (x - centre_x) / scale, y: (y - centre_y) / scale }),
    };
  }
}
