import type { Point, Size } from '#document/project_document.ts';

/** What most events carry: who it happened to, and more where there is more to tell. Positions have y up. */
export type StageEvent<Data = undefined> = { target_id: string; data: Data };

type At = StageEvent<{ position: Point }>;
type Press = 'mousedown' | 'mouseup' | 'mouseupoutside' | 'touchstart' | 'touchend' | 'touchendoutside';
type Move = 'mousemove' | 'touchmove';

/** Every event of the stage's bus, with what its listeners are given. */
export type StageEventMap = {
  /** A pointer anywhere in the view: after what it hit has told of it. */
  [event in `stage:${Press | Move | 'rightclick' | 'click'}`]: At;
} & {
  /** A pointer on a scene's background. */
  [event in `scene:${Press | Move | 'click' | 'selected'}`]: StageEvent;
} & {
  [event in `actor:${Press | 'mouseover' | 'mouseout' | 'rightclick' | 'click' | 'selected'}`]: StageEvent;
} & {
  [event in `actor:${'drag_start' | 'drag_move' | 'drag_end'}`]: At;
} & {
  /** An actor is being moved, turned or scaled by hand. Its size is a factor, its direction in radians. */
  'actor:update': StageEvent<{ position: Point; scale?: Point; rotation?: number }>;
  'stage:swipe': StageEvent<{ direction: SwipeDirection }>;
  'stage:resize': StageEvent<Size>;
  /** How many pixels of the display the view is wide from now on. */
  'stage:shown_width': number;
  /** The id of the scene that shows from now on. */
  'scene:current_scene_changed': string;

  /** The edit frame is around this actor. */
  'editor:shown': StageEvent;
  'editor_rotate_btn:drag_end': StageEvent;
  'editor_scale_btn:drag_end': StageEvent;
  'editor_rotation_center:drag_end': StageEvent;
  'editor_menu_btn:selected': At;

  'timer:drag_end': { position: Point };
  'timer_scale_btn:drag_end': number;
  'variable:drag_end': At;
  'variable_scale_btn:drag_end': StageEvent<{ scale: Point }>;
  'list:drag_end': At;
  'list_scale_btn:drag_end': StageEvent<{ offset: Point }>;
  'list_export_icon:selected': StageEvent;

  'video:drag_end': At;
  'video_scale_btn:drag_end': StageEvent<{ scale: { x: number }; size: Size }>;

  'voice_dialog_btn:click': { type: string };
  'voice_dialog:recorder_time_up': StageEvent;

  /** Whoever is being dragged lets go; with an id, only that one. */
  break: string | undefined;
};

export type StageEventName = keyof StageEventMap;
export type SwipeDirection = 'left' | 'right' | 'up' | 'down';
