import type { ActorRecord, SceneRecord, StyleRecord, TimerRecord } from '../project_document.ts';

/** An actor as the panels see it: without its scripts. */
export type TheatreActor = Omit<ActorRecord, 'block_data_json' | 'workspace_offset'>;
/** A scene as the panels see it: without its scripts. */
export type TheatreScene = Omit<SceneRecord, 'block_data_json' | 'workspace_offset'>;
/** A costume or background as the panels see it: the style registry has its image. */
export type StyleSummary = Pick<StyleRecord, 'id' | 'name' | 'rotate_center' | 'rotate_center_painter' | 'adaptive'>;

/** The style that shows: the current one, or the first when an entity no longer has that one. */
export const shown_style_id = ({ styles, current_style_id }: { styles: string[]; current_style_id: string }) =>
  styles.includes(current_style_id) ? current_style_id : (styles[0] ?? '');

export const get_actor_from_actor_entity = (actor: TheatreActor): TheatreActor => ({
  id: actor.id,
  name: actor.name,
  visible: actor.visible,
  rotation: actor.rotation,
  rotation_type: actor.rotation_type,
  x: actor.x,
  y: actor.y,
  draggable: actor.draggable,
  scale: actor.scale,
  current_style_id: shown_style_id(actor),
  styles: [...actor.styles],
  lock: actor.lock,
  editable_in_tuition_mode: actor.editable_in_tuition_mode !== false,
  user_change_r_c: actor.user_change_r_c,
  scene: actor.scene,
});

export function get_scene_from_scene_entity(scene: TheatreScene & Partial<SceneRecord>): TheatreScene {
  const { block_data_json, workspace_offset, ...shown } = scene;
  return { ...shown, current_style_id: shown_style_id(scene) };
}

export const style_summary = (style: StyleSummary): StyleSummary => ({
  id: style.id,
  name: style.name,
  rotate_center: style.rotate_center,
  rotate_center_painter: style.rotate_center_painter,
  adaptive: style.adaptive,
});

/** The timer's monitor; none while the project does not use it. */
export const get_shown_timer = (timer: TimerRecord | undefined) =>
  timer?.position || timer?.scale ? timer : undefined;
