import { Container, Texture } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import { editor_parts, is_program_running } from '#document/editor_parts.ts';
import type { Point, Size } from '#document/project_document.ts';
import { ErrorMsg, Result } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import { StageTarget } from '../objects/stage_target.ts';
import { ActorBrush } from '../pen/actor_brush.ts';
import type { StageScene } from '../scenes/stage_scene.ts';
import { is_opaque } from '../textures/opaque_pixels.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { shape_of, type TextureShape } from '../textures/texture_shape.ts';
import { ActorHand } from './actor_hand.ts';
import { ActorSprite } from './actor_sprite.ts';
import { bounce_off_edges } from './bounce.ts';
import { are_touching } from './collision.ts';
import { touches_color } from './color_touch.ts';
import { type EdgeMode, edges_of, has_edge } from './edges.ts';
import {
  type Bounds,
  bounds_of,
  image_bounds,
  move_bounds,
  type Placement,
  to_image,
  to_stage,
  turn_around,
} from './placement.ts';

/** One look of an actor. The pivot counts in image pixels from the image's centre, y down. */
type StageStyle = { style_id: string; texture_id: string; pivot: Point };

type Orbit = { actor_id: string; offset: Point };

const CENTRE: Point = { x: 0, y: 0 };
let clones_made = 0;

/** What a teacher has hidden from the class takes presses only as a part of the program. */
const is_in_reach = (id: string) => is_program_running() || editor_parts.tuition.can_edit_actor_in_tuition_mode(id);

/** One sprite of a scene. What it shows and touches is its image without the transparent parts. */
export class StageActor extends StageTarget {
  readonly id: string;
  readonly parent_scene: StageScene;
  readonly sprite: ActorSprite;
  /** What has the actor's place among the layers: its image, until something else is drawn with it. */
  private layer: Container;
  readonly placement: Placement = { x: 0, y: 0, rotation: 0, scale_x: 1, scale_y: 1, pivot: CENTRE };

  protected readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly hand: ActorHand;
  private readonly styles = new Map<string, StageStyle>();
  private current_style_id?: string;
  private group?: string;
  private orbit?: Orbit;
  private brush?: ActorBrush;
  private prototype_actor_id?: string;
  /** The outline's bounds around the position, until the actor turns or changes its look. */
  private reach?: Bounds;

  constructor(id: string, parent_scene: StageScene, app: StageApp, data: StageDataCache) {
    super();
    this.id = id;
    this.parent_scene = parent_scene;
    this.app = app;
    this.data = data;
    this.sprite = new ActorSprite(id, this.placement);
    this.sprite.hitArea = { contains: (x, y) => this.pixel_test()({ x, y }) && is_in_reach(id) };
    this.layer = parent_scene.actor_container.addChild(this.sprite);
    this.hand = new ActorHand(this, app);
    data.actors.set(id, this);
  }

  /** Holds the actor and what is drawn right above it. Few actors need one. */
  get wrapper(): Container {
    if (this.layer === this.sprite) {
      const place = this.get_z_index();
      this.layer = new Container({ label: this.id, children: [this.sprite] });
      this.parent_scene.actor_container.addChildAt(this.layer, place);
    }
    return this.layer;
  }

  protected get shown() {
    return this.sprite;
  }

  get_id() {
    return this.id;
  }

  get_parent_scene() {
    return this.parent_scene;
  }

  // Place

  get_graph_position(): Point {
    return { x: this.placement.x, y: this.placement.y };
  }

  protected place(x: number, y: number) {
    this.placement.x = x;
    this.placement.y = y;
    this.sprite.move();
    this.orbit = undefined;
  }

  protected apply_pose() {
    const { graph_rotation, graph_scale_x, graph_scale_y } = this.pose;
    this.placement.rotation = graph_rotation;
    this.placement.scale_x = graph_scale_x;
    this.placement.scale_y = graph_scale_y;
    this.sprite.move();
    this.reach = undefined;
  }

  get_graph_center() {
    return to_stage(this.placement)(CENTRE);
  }

  /** Where the middle of the image is. */
  get_center_position(): Point {
    const { x, y } = this.get_graph_center();
    return { x, y: 0 - y };
  }

  get_width() {
    return this.sprite.texture.width * this.pose.scale_x;
  }

  get_height() {
    return this.sprite.texture.height * this.pose.scale_y;
  }

  get_size(): Size {
    return { width: this.get_width(), height: this.get_height() };
  }

  /** It is not hidden, and its scene is the one that shows. */
  is_on_show() {
    return this.get_visible() && this.parent_scene.container.visible;
  }

  // Styles

  add_style(style: StageStyle) {
    this.styles.set(style.style_id, { ...style, pivot: { ...style.pivot } });
  }

  get_style(id: string): StageStyle | undefined {
    const style = this.styles.get(id);
    return style && { ...style, pivot: { ...style.pivot } };
  }

  get_style_ids() {
    return [...this.styles.keys()];
  }

  /** Of all its looks. */
  get_texture_ids() {
    return [...this.styles.values()].map(({ texture_id }) => texture_id);
  }

  get_current_style() {
    return this.current_style_id === undefined ? undefined : this.get_style(this.current_style_id);
  }

  set_current_style(id: string): ErrorMsg | undefined {
    const style = this.styles.get(id);
    if (!style) return new ErrorMsg(`Cannot find style ${id}, You should add style first`);
    const texture = this.data.get_texture(style.texture_id);
    if (!texture) return new ErrorMsg(`Cannot find texture ${style.texture_id}`);
    this.current_style_id = id;
    this.show_texture(texture, style.pivot);
    return undefined;
  }

  update_texture_of_style(style_id: string, texture_id: string): ErrorMsg | undefined {
    const style = this.styles.get(style_id);
    if (!style) return new ErrorMsg(`Cannot find style ${style_id}, You should add style first`);
    if (!this.data.get_texture(texture_id)) return new ErrorMsg(`Cannot find texture ${texture_id}`);
    style.texture_id = texture_id;
    return this.current_style_id === style_id ? this.set_current_style(style_id) : undefined;
  }

  update_pivot_of_style(style_id: string, pivot: Point): ErrorMsg | undefined {
    const style = this.styles.get(style_id);
    if (!style) return new ErrorMsg(`Cannot find style ${style_id}, You should add style first`);
    style.pivot = { ...pivot };
    if (this.current_style_id === style_id) this.set_pivot(pivot);
    return undefined;
  }

  remove_style(id: string) {
    this.styles.delete(id);
    if (this.current_style_id !== id) return;
    this.current_style_id = undefined;
    this.show_texture(Texture.EMPTY, CENTRE);
  }

  private show_texture(texture: Texture, pivot: Point) {
    this.sprite.texture = texture;
    this.emit('change', { texture });
    this.set_pivot(pivot);
  }

  /** The point that the actor stands on and turns around, in image pixels from the image's centre, y down. */
  get_pivot(): Point {
    return { ...this.placement.pivot };
  }

  private set_pivot({ x, y }: Point) {
    this.placement.pivot = { x, y };
    this.sprite.move();
    this.reach = undefined;
    this.emit('change', { pivot: { x, y } });
  }

  /** Stands on another point of the stage and turns around it from now on, in every style. The image does not move. */
  set_pivot_by_stage_point(x: number, y: number) {
    if (!this.pose.scale_x || !this.pose.scale_y) return;
    const point = { x, y: 0 - y };
    const pivot_at_point = (pivot: Point) => to_image({ ...this.placement, pivot })(point);
    const pivot = pivot_at_point(this.placement.pivot);
    for (const style of this.styles.values()) style.pivot = pivot_at_point(style.pivot);
    this.set_position(x, y);
    this.set_pivot(pivot);
  }

  /** Turns around the middle of the image again, in every style. The image does not move. */
  reset_pivot() {
    const { x, y } = this.get_graph_center();
    for (const style of this.styles.values()) style.pivot = { ...CENTRE };
    this.set_graph_position(x, y);
    this.set_pivot(CENTRE);
  }

  set_cursor(cursor: string) {
    this.sprite.cursor = cursor;
  }

  // Layer and group

  /** 0 is the bottom of the scene. */
  set_z_index(index: number) {
    const layers = this.parent_scene.actor_container;
    layers.setChildIndex(this.layer, clamp(index, 0, layers.children.length - 1));
  }

  get_z_index() {
    return this.parent_scene.actor_container.getChildIndex(this.layer);
  }

  set_group(id: string) {
    this.group = id;
  }

  clear_group() {
    this.group = undefined;
  }

  get_group() {
    return this.group;
  }

  // Pointers

  set_draggable(draggable: boolean) {
    this.hand.is_draggable = draggable;
  }

  get_draggable() {
    return this.hand.is_draggable;
  }

  is_dragging() {
    return this.hand.is_dragging();
  }

  // Touch

  /** What can be touched of the current image. */
  get_shape(): TextureShape | undefined {
    return this.current_style_id === undefined ? undefined : shape_of(this.sprite.texture);
  }

  /** For points in image pixels from the image's centre. */
  private pixel_test(): (point: Point) => boolean {
    const pixels = this.get_shape()?.pixels;
    if (!pixels) return () => false;
    const { width, height } = pixels;
    return ({ x, y }) => is_opaque(pixels, Math.floor(x + width / 2), Math.floor(y + height / 2));
  }

  /** Tells of points of the stage (y down) whether the actor covers them, as long as it neither moves nor changes. */
  point_test(): (point: Point) => boolean {
    const find = to_image(this.placement);
    const has_pixel = this.pixel_test();
    return (point) => has_pixel(find(point));
  }

  hit_test(x: number, y: number) {
    return this.point_test()({ x, y: 0 - y });
  }

  /** The upright rectangle around the image, with y down. */
  get_bounds(): Bounds {
    this.sprite.updateLocalTransform();
    return image_bounds(this.sprite.texture, this.sprite.localTransform);
  }

  get_bounds_LTRB() {
    const { min_x, min_y, max_x, max_y } = this.get_bounds();
    return { left: min_x, top: 0 - min_y, right: max_x, bottom: 0 - max_y };
  }

  /** The upright rectangle around what can be seen of the image, with y down; nothing when that is nothing. */
  get_outline_bounds(): Bounds | undefined {
    const shape = this.get_shape();
    if (!shape) return undefined;
    if (!this.reach) {
      const { width, height } = shape.pixels;
      const place = to_stage({ ...this.placement, x: 0, y: 0 });
      this.reach = bounds_of(shape.hull.map(({ x, y }) => place({ x: x - width / 2, y: y - height / 2 })));
    }
    return this.reach && move_bounds(this.reach, this.placement);
  }

  has_left_stage() {
    return edges_of(this.get_bounds(), this.app, 'overstep') !== 0;
  }

  check_bumped(actor_id: string): Result<boolean> {
    const other = this.data.get_internal_actor(actor_id);
    return other ? Result.success(are_touching(this, other)) : Result.error(`Cannot find actor ${actor_id}`);
  }

  /** The colour has six hexadecimal digits. */
  check_bumped_color(color: string): Result<boolean> {
    return Result.success(touches_color(this.app, this, color));
  }

  /** Without edges, any edge counts. */
  check_relation_with_edge(mode: EdgeMode, edges?: number): boolean {
    const is_at = (bounds?: Bounds) => bounds !== undefined && has_edge(edges_of(bounds, this.app, mode), edges);
    // The rectangle around the image is quickly had, and often answers for what can be seen of it.
    const is_rectangle_at = is_at(this.get_bounds());
    if (mode === 'collision' && !is_rectangle_at) return false;
    if (mode === 'overstep' && is_rectangle_at) return true;
    return is_at(this.get_outline_bounds());
  }

  bounce_if_collision_with_edge() {
    bounce_off_edges(this, this.app);
  }

  /** Circles around another actor. The distance stays exact until something else moves this one. */
  rotate_around_actor(actor_id: string, radians: number): ErrorMsg | undefined {
    const other = this.data.get_internal_actor(actor_id);
    if (!other) return new ErrorMsg(`Cannot find actor ${actor_id}`);
    const centre = other.get_graph_position();
    const { x, y } = this.placement;
    const known = this.orbit?.actor_id === actor_id && other.orbit?.actor_id !== this.id ? this.orbit : undefined;
    const offset = turn_around(known?.offset ?? { x: x - centre.x, y: y - centre.y }, CENTRE, 0 - radians);
    this.set_graph_position(centre.x + offset.x, centre.y + offset.y);
    this.orbit = { actor_id, offset };
    this.set_rotation(this.pose.rotation + radians);
    return undefined;
  }

  /** The actor's pen. */
  get_brush(): ActorBrush {
    this.brush ??= new ActorBrush(this);
    return this.brush;
  }

  // Clones

  /** A second actor that is and does the same, on top of the scene. */
  clone(id = `cloned_${++clones_made}`): StageActor {
    const clone = new StageActor(id, this.parent_scene, this.app, this.data);
    for (const style of this.styles.values()) clone.add_style(style);
    clone.current_style_id = this.current_style_id;
    clone.show_texture(this.sprite.texture, this.placement.pivot);
    Object.assign(clone.pose, this.pose);
    clone.apply_pose();
    clone.place(this.placement.x, this.placement.y);
    clone.sprite.alpha = this.sprite.alpha;
    clone.sprite.visible = this.sprite.visible;
    clone.set_draggable(this.get_draggable());
    clone.group = this.group;
    clone.prototype_actor_id = this.id;
    this.copy_effects_to(clone);
    this.body?.clone_to(clone.id);
    return clone;
  }

  get_is_clone() {
    return this.prototype_actor_id !== undefined;
  }

  get_prototype_actor_id() {
    return this.prototype_actor_id;
  }

  destroy() {
    this.emit('destroy', undefined);
    this.hand.release();
    this.data.actors.delete(this.id);
    this.layer.destroy({ children: true });
  }
}
