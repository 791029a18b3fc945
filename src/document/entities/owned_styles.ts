/*
 * Finds which style ids belong to an entity and gathers their records under those ids, as copies
 * without pictures. An id that occurs twice ends up as one entry, and one without a record is
 * skipped.
 */
import { open_document } from '../open_document.ts';
import type { StyleRecord, TheatreRecord } from '../project_document.ts';
import { get_scene_actor_ids } from './scene_actors.ts';

/** The styles of an actor, a group or a scene with its actors, or of the whole project; without image data. */
export function get_styles_of(id?: string): Record<string, StyleRecord> {
  const { theatre } = open_document();
  const styles: Record<string, StyleRecord> = {};
  for (const style_id of style_ids(theatre, id)) {
    const style = theatre.styles[style_id];
    if (style) styles[style_id] = without_image(style);
  }
  return styles;
}

/**
 * Taking `base64_url` out by name keeps it from the copy; the pivot is a new object.
 */
export const without_image = ({ base64_url, ...style }: StyleRecord): StyleRecord => ({
  ...style,
  url: '',
  cdn_url: '',
  pivot: { ...(style.rotate_center ?? { x: 0, y: 0 }) },
});

/**
 * An id is tried as a scene, then as a group, and otherwise taken for an actor; an unknown one
 * gives an empty list.
 */
function style_ids(theatre: TheatreRecord, id?: string): string[] {
  const { scenes, actors, groups } = theatre;
  const of_actors = (actor_ids: string[]) => actor_ids.flatMap((actor_id) => actors[actor_id]?.styles ?? []);
  if (id === undefined) return [...Object.values(scenes), ...Object.values(actors)].flatMap((entity) => entity.styles);
  const scene = scenes[id];
  if (scene) return [...scene.styles, ...of_actors(get_scene_actor_ids(id, theatre))];
  return of_actors(groups?.[id]?.actors ?? [id]);
}
