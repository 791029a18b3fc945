import { EventEmitter } from 'eventemitter3';
import type { Container } from 'pixi.js';
import type { Point, Size } from '#document/project_document.ts';
import { Result } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import { StageEffects } from '../effects/stage_effects.ts';
import { normalize_angle, Pose, type RotationType } from './pose.ts';
import type { TargetBody } from './target_body.ts';

/** What an object tells of itself, in the renderer's values. */
export type TargetEvents = {
  change: {
    position?: Point;
    rotation?: number;
    scale?: Point;
    pivot?: Point;
    alpha?: number;
    visible?: boolean;
    texture?: unknown;
  };
  destroy: undefined;
};

/**
 * What actors and backgrounds have in common: both stand somewhere, turned, scaled and mirrored. Its methods speak the
 * language of blocks: the origin is the view's centre, y grows upwards, angles run counter-clockwise.
 */
export abstract class StageTarget {
  /** Only while a simulation has a hand in what the object does. */
  body?: TargetBody;
  protected readonly pose = new Pose();
  /** Only for those that somebody has listened to: hundreds of clones move without it. */
  private emitter?: EventEmitter;
  private effects?: StageEffects;

  protected abstract readonly app: StageApp;
  /** What the renderer shows or hides. */
  protected abstract readonly shown: Container;
  /** Where the object stands, with y down. */
  abstract get_graph_position(): Point;
  /** As drawn, before it is turned. */
  abstract get_size(): Size;
  protected abstract place(x: number, y: number): void;
  /** Hands the pose to the renderer. */
  protected abstract apply_pose(): void;

  add_listener<Name extends keyof TargetEvents>(name: Name, listener: (payload: TargetEvents[Name]) => void) {
    this.emitter ??= new EventEmitter();
    this.emitter.on(name, listener);
  }

  remove_listener<Name extends keyof TargetEvents>(name: Name, listener: (payload: TargetEvents[Name]) => void) {
    this.emitter?.off(name, listener);
  }

  protected emit<Name extends keyof TargetEvents>(name: Name, payload: TargetEvents[Name]) {
    this.emitter?.emit(name, payload);
  }

  set_graph_position(x: number, y: number) {
    this.place(x, y);
    if (this.emitter) this.emit('change', { position: this.get_graph_position() });
  }

  set_position(x: number, y: number) {
    this.set_graph_position(x || 0, 0 - (y || 0));
  }

  set_position_x(x: number) {
    this.set_graph_position(x || 0, this.get_graph_position().y);
  }

  set_position_y(y: number) {
    this.set_graph_position(this.get_graph_position().x, 0 - (y || 0));
  }

  get_position(): Point {
    const { x, y } = this.get_graph_position();
    return { x, y: 0 - y };
  }

  /** In the direction that it faces. */
  move_forward(steps: number) {
    const { x, y } = this.get_position();
    this.set_position(x + Math.cos(this.pose.rotation) * steps, y + Math.sin(this.pose.rotation) * steps);
  }

  set_rotation(radians: number) {
    this.pose.rotation = normalize_angle(radians);
    this.apply_pose();
    this.emit('change', { rotation: this.pose.graph_rotation });
  }

  get_rotation() {
    return this.pose.rotation;
  }

  set_rotation_type(type: RotationType) {
    this.pose.rotation_type = type;
    this.set_rotation(this.pose.rotation);
  }

  get_rotation_type() {
    return this.pose.rotation_type;
  }

  /** Factors: 1 is the image's own size. */
  set_scale(x: number, y = x) {
    this.pose.scale_x = Math.max(x || 0, 0);
    this.pose.scale_y = Math.max(y || 0, 0);
    this.scale_changed();
  }

  get_scale(): Point {
    return { x: this.pose.scale_x, y: this.pose.scale_y };
  }

  /** "vertical" mirrors left and right. */
  set_flipped(direction: 'vertical' | 'horizontal') {
    const flag = `is_${direction}_flipped` as const;
    this.pose[flag] = !this.pose[flag];
    this.scale_changed();
  }

  private scale_changed() {
    this.apply_pose();
    this.emit('change', { scale: { x: this.pose.graph_scale_x, y: this.pose.graph_scale_y } });
  }

  get_vertical_flipped() {
    return this.pose.is_vertical_flipped;
  }

  get_horizontal_flipped() {
    return this.pose.is_horizontal_flipped;
  }

  set_visible(visible: boolean) {
    this.shown.visible = visible;
    this.emit('change', { visible });
  }

  get_visible() {
    return this.shown.visible;
  }

  set_alpha(alpha: number) {
    this.shown.alpha = alpha;
    this.emit('change', { alpha });
  }

  get_alpha() {
    return this.shown.alpha;
  }

  /** The canvas that stands in for a missing graphics card has none. */
  get_effects(): Result<StageEffects> {
    if (!this.app.is_webgl()) return Result.error('Effect not available. It needs support of WebGL.');
    this.effects ??= new StageEffects(this, this.shown, this.app);
    return Result.success(this.effects);
  }

  protected copy_effects_to(other: StageTarget) {
    if (!this.effects) return;
    const { value, is_error } = other.get_effects();
    if (!is_error(value)) this.effects.clone_to(value);
  }
}
