import { complete, complete_all, consistent_theatre, record_defaults as defaults, dress } from '#coll';
import { map_values } from '#document/builders/map_values.ts';
import { styles_apart } from '#document/entities/styles_apart.ts';
import type { ActorRecord, SceneRecord, StyleRecord, TheatreRecord } from '#document/project_document.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import { complete_scripts } from './complete_scripts.ts';

export const repair_entity =
  (styles: Record<string, StyleRecord>) =>
  <E extends ActorRecord | SceneRecord>(entity: E): E => ({
    ...entity,
    ...dress(entity, styles),
    block_data_json: complete_scripts(entity.block_data_json),
  });

/** Gives a theatre everything that stage and panels rely on. */
export function complete_theatre(stored: Partial<TheatreRecord>): TheatreRecord {
  const { current_entity, current_scene, ...blank } = get_blank_project_tpx().theatre;
  const theatre = complete<TheatreRecord>(blank, stored);
  const stored_scenes = complete_all(theatre.scenes, defaults.scene);
  if (Object.keys(stored_scenes).length === 0) {
    return complete_theatre({ ...stored, scenes: blank.scenes, styles: { ...blank.styles, ...stored.styles } });
  }
  const styles = complete_all(theatre.styles, defaults.style);
  const scenes = map_values(stored_scenes, repair_entity(styles));
  /** Some files name an actor only in its scene. */
  const scene_of = ({ id, scene }: ActorRecord) =>
    (scenes[scene] ?? Object.values(scenes).find(({ actors }) => actors.includes(id)))?.id ?? '';
  const sound = consistent_theatre({
    ...theatre,
    styles,
    scenes,
    actors: map_values(complete_all(theatre.actors, defaults.actor), (actor) =>
      repair_entity(styles)({ ...actor, scene: scene_of(actor) }),
    ),
    groups: complete_all(theatre.groups, defaults.group),
  });
  return styles_apart(sound);
}
