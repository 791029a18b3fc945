import type { Container, Sprite, Texture, Ticker } from 'pixi.js';
import type { Point, Size, StyleRecord, VariableRecord, VideoEntry } from '#document/project_document.ts';
import type { TheatreActor, TheatreScene } from '#document/theatre/theatre_records.ts';
import type { ErrorMsg, Result } from './core/result.ts';
import type { StageEventBus } from './core/stage_event_bus.ts';

export type { ErrorMsg, Result } from './core/result.ts';
export type { StageEvent, StageEventMap, StageEventName, SwipeDirection } from './core/stage_events.ts';

/** Stage units: pixels of the view from its centre, y up; radians counter-clockwise; sizes as factors. */
type StagePoint = Point;

export const RotationType = { ALL: 0, LEFT_RIGHT: 1, NONE: 2 } as const;
export type RotationType = (typeof RotationType)[keyof typeof RotationType];

export const EdgeFlag = { RIGHT: 1, LEFT: 2, TOP: 4, BOTTOM: 8 } as const;

/** One look of an actor. The pivot counts in picture pixels from the picture's centre, y down. */
export type StageStyle = { style_id: string; texture_id: string; pivot: Point };

export type ScreenshotOptions = { scale?: number; type?: string; quality?: number };

/** What actors and backgrounds have in common. */
export type StageTarget = {
  set_position(x: number, y: number): void;
  set_position_x(x: number): void;
  set_position_y(y: number): void;
  get_position(): StagePoint;
  move_forward(steps: number): void;
  set_scale(x: number, y?: number): void;
  get_scale(): Point;
  set_rotation(radians: number): void;
  get_rotation(): number;
  set_rotation_type(type: RotationType): void;
  get_rotation_type(): RotationType;
  set_flipped(direction: 'vertical' | 'horizontal'): void;
  get_vertical_flipped(): boolean;
  get_horizontal_flipped(): boolean;
  set_visible(visible: boolean): void;
  get_visible(): boolean;
  set_alpha(alpha: number): void;
  get_alpha(): number;
};

export type StageActor = StageTarget & {
  readonly sprite: Sprite;
  /** Holds the actor and what is drawn right above it. */
  readonly wrapper: Container;

  get_id(): string;
  get_parent_scene(): StageScene;
  add_style(style: StageStyle): void;
  get_style(id: string): StageStyle | undefined;
  get_style_ids(): string[];
  get_current_style(): StageStyle | undefined;
  set_current_style(id: string): ErrorMsg | undefined;
  update_texture_of_style(style_id: string, texture_id: string): ErrorMsg | undefined;
  update_pivot_of_style(style_id: string, pivot: Point): ErrorMsg | undefined;
  remove_style(id: string): void;

  get_center_position(): StagePoint;
  get_width(): number;
  get_height(): number;
  get_pivot(): Point;
  /** Turns around another point from now on; the picture stays where it is. */
  set_pivot_by_stage_point(x: number, y: number): void;
  reset_pivot(): void;
  set_cursor(cursor: string): void;

  /** 0 is the bottom of the scene. */
  set_z_index(index: number): void;
  get_z_index(): number;
  set_group(id: string): void;
  clear_group(): void;
  get_group(): string | undefined;

  set_draggable(draggable: boolean): void;
  get_draggable(): boolean;
  is_dragging(): boolean;

  hit_test(x: number, y: number): boolean;
  check_bumped(actor_id: string): Result<boolean>;
  /** Six hexadecimal digits. */
  check_bumped_color(color: string): Result<boolean>;
  /** "collision" reaches an edge, "overstep" lies beyond it. Without edges, any edge. */
  check_relation_with_edge(mode: 'collision' | 'overstep', edges?: number): boolean;
  get_bounds_LTRB(): { left: number; top: number; right: number; bottom: number };
  has_left_stage(): boolean;
  bounce_if_collision_with_edge(): void;
  rotate_around_actor(actor_id: string, radians: number): ErrorMsg | undefined;

  clone(id?: string): StageActor;
  get_is_clone(): boolean;
  get_prototype_actor_id(): string | undefined;
};

export type StageBackground = StageTarget & {
  set_texture(texture_id: string, options?: { pivot?: Point; adaption?: string }): ErrorMsg | undefined;
  get_texture_id(): string;
};

export type StageScene = {
  get_id(): string;
  get_background(): StageBackground;
  /** Bottom first; with a group, only its members. */
  get_actor_ids(group?: string): string[];
  /** The pen layer shows right above that actor. */
  set_brush_target(actor_id: string): ErrorMsg | undefined;
  get_brush_target(): StageActor | undefined;
  unset_brush_target(): void;
};

export type LoadActorOptions = {
  actor_id: string;
  parent_scene_id: string;
  position?: StagePoint;
  scale?: Point;
  rotation?: number;
  rotation_type?: RotationType;
  visible?: boolean;
  group?: string;
};

export type StageCore = {
  readonly events: StageEventBus;
  readonly actors: {
    load_actor(options: LoadActorOptions): Result<StageActor>;
    get_actor(id: string): Result<StageActor>;
    get_actor_ids(group?: string): string[];
    destroy_actor(id: string): ErrorMsg | undefined;
    destroy_all_actors(): void;
  };
  readonly scenes: {
    load_scene(id: string, texture_id?: string): Result<StageScene>;
    get_scene(id: string): Result<StageScene>;
    get_scene_ids(): string[];
    set_current_scene(id: string, on_complete?: () => void): ErrorMsg | undefined;
    get_current_scene(): string | undefined;
    set_transition_type(type: string): ErrorMsg | undefined;
    destroy_scene(id: string): Result<{ scene_ids: string[] }>;
    destroy_all_scenes(): void;
  };
  readonly textures: {
    load_texture(id: string, url: string): Promise<ErrorMsg | undefined>;
    clear_texture_cache(id: string): ErrorMsg | undefined;
  };
  readonly data: { get_texture(id: string): Texture | undefined };

  /** Draws one frame, unless the ticker draws them anyway. */
  render(): void;
  start_rendering(): void;
  stop_rendering(): void;
  get_view(): HTMLCanvasElement;
  get_screenshot(options?: ScreenshotOptions): Promise<string>;
  /** Red, green, blue and alpha of each pixel, row by row. */
  extract_pixels(x: number, y: number, width: number, height: number): Uint8ClampedArray;
  extract_canvas(x: number, y: number, width: number, height: number): HTMLCanvasElement;
  resize(width: number, height: number): void;
  set_background_color(color: number): void;
  set_background_alpha(alpha: number): void;
  add_rendering_update_listener(listener: (ticker: Ticker) => void): void;
  remove_rendering_update_listener(listener: (ticker: Ticker) => void): void;
  destroy(): void;
};

export type AddedStyle = { style_id: string; style_url: string; rotate_center: Point; adaptive?: boolean };

/** The editor's way into the stage. An id that the stage does not hold changes nothing. */
export type StageFacade = {
  readonly core: StageCore;
  init(size: Size): Promise<void>;
  load_stage_from_state(): void;
  clear(full?: boolean): void;
  run(): void;
  pause(): void;
  view_resize(width?: number, height?: number): void;
  renderer_resize(width: number, height: number): void;
  screenshot(scene_id?: string, scale?: number): Promise<string>;
  set_language(language: { messages: Record<string, string> }): void;

  add_scene(id: string, scene?: TheatreScene, make_current?: boolean): void;
  remove_scene(id: string): void;
  remove_all_scene(): void;
  goto_scene_by_id(id: string): void;
  get_current_scene_id(): string | undefined;
  get_scene_by_id(id: string): StageScene | undefined;
  entity_is_scene(id: string): boolean;
  get_scene_id_by_entity(id: string): string | undefined;
  reset_scenes_pivot(): void;

  add_actor(id: string, scene_id?: string, actor?: TheatreActor): void;
  remove_actor(id: string): void;
  get_actor_by_id(id: string): StageActor | undefined;
  update_actor_properties(actor: StageActor, record: TheatreActor, styles: Record<string, StyleRecord>): void;
  update_actors_order(scene_id: string, actor_ids: string[]): void;
  show(id: string): void;
  hide(id: string): void;
  set_lock(id: string): void;
  set_unlock(id: string): void;
  get_x(id: string): number | undefined;
  get_y(id: string): number | undefined;
  set_x(id: string, x: number): void;
  set_y(id: string, y: number): void;
  /** Percent. */
  set_scale(id: string, percent: number, axis?: 'width' | 'height'): void;
  set_rotation(id: string, radians: number): void;
  set_rotation_type(id: string, type: number): void;
  set_top(id: string): void;
  set_bottom(id: string): void;

  show_actor_editor(id: string): void;
  hide_editor(): void;
  emit_break_event(id: string): void;

  add_style(style: AddedStyle, owner_id?: string, clear_cache?: boolean): Promise<void>;
  edit_style(style: AddedStyle, owner_id: string): Promise<void>;
  remove_style(id: string, owner_id?: string): void;
  set_style(owner_id: string, style_id: string, rotate_center?: Point, adaptive?: boolean): void;
  set_style_rotate_center(owner_id: string, style_id: string, rotate_center: Point): void;

  add_video(video: VideoEntry): Promise<VideoEntry>;
  remove_video(id?: string): void;
  set_video_visibility(id: string, visible: boolean): void;
  set_video_position(id: string, position: Partial<Point>): void;
  set_video_scale(id: string, scale: number): void;

  remove_timer(): void;
  set_timer_visibility(visible: boolean): void;
  set_timer_position(position: Point): void;
  set_timer_scale(scale: number): void;
  set_timer_fixed(): void;

  add_variable(variable: VariableRecord, is_cloud?: boolean): void;
  remove_variable(id: string): void;
  set_variable_name(id: string, name: string): void;
  set_variable_value(id: string, value: unknown): void;
  set_variable_theme(id: string, theme: string): void;
  set_variable_visibility(id: string, visible: boolean): void;
  set_variable_offset(id: string, offset: Point): void;
  set_variable_position(id: string, position: Point): void;
  set_variable_scale(id: string, scale: number): void;
  show_variable(id: string): void;
  hide_variable(id: string): void;
  get_next_cv_position(): Point;
  update_variables(values: Record<string, unknown>): void;
  update_lists(lists: Record<string, unknown[]>): void;

  get_mouse_x(): number;
  get_mouse_y(): number;
};
