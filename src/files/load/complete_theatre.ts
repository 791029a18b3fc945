import { map_values } from '#document/builders/map_values.ts';
import { new_single_actor_group } from '#document/entities/new_records.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import type { ActorRecord, SceneRecord, StyleRecord, TheatreRecord } from '#document/project_document.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import * as defaults from '#document/templates/record_defaults.ts';
import { complete, complete_all, once } from './complete_record.ts';
import { complete_scripts } from './complete_scripts.ts';

/** An entity wears one of its own styles. */
export const repair_entity =
  (styles: Record<string, StyleRecord>) =>
  <E extends ActorRecord | SceneRecord>(entity: E): E => {
    const own = once(entity.styles).filter((id) => Object.hasOwn(styles, id));
    return {
      ...entity,
      styles: own,
      current_style_id: own.includes(entity.current_style_id) ? entity.current_style_id : (own[0] ?? ''),
      block_data_json: complete_scripts(entity.block_data_json),
    };
  };

/** An actor outside the groups of every scene could not be seen, and would be lost with the next save. */
function with_groups_for_all(theatre: TheatreRecord): TheatreRecord {
  const repaired = {
    ...theatre,
    scenes: { ...theatre.scenes },
    actors: { ...theatre.actors },
    groups: { ...theatre.groups },
  };
  const { scenes, actors, groups } = repaired;
  const grouped = new Set(Object.keys(scenes).flatMap((id) => get_scene_actor_ids(id, theatre)));
  for (const actor of Object.values(actors).filter(({ id }) => !grouped.has(id))) {
    const listed_by = Object.values(scenes).find((scene) => scene.actors.includes(actor.id));
    const scene = scenes[actor.scene] ?? listed_by ?? Object.values(scenes)[0];
    if (!scene) continue;
    const group = new_single_actor_group(actor.id, scene.id);
    groups[group.id] = group;
    scenes[scene.id] = { ...scene, group_order: [...scene.group_order, group.id] };
    actors[actor.id] = { ...actor, scene: scene.id };
  }
  return repaired;
}

/** For lists that share some records: each is in one of them, and there once. */
function each_once(records: object) {
  const listed = new Set<string>();
  return (ids: string[]) =>
    ids.filter((id) => {
      const is_new = Object.hasOwn(records, id) && !listed.has(id);
      listed.add(id);
      return is_new;
    });
}

/** Gives a theatre everything that stage and panels rely on. */
export function complete_theatre(stored: Partial<TheatreRecord>): TheatreRecord {
  const { current_entity, current_scene, ...blank } = get_blank_project_tpx().theatre;
  const theatre = complete<TheatreRecord>(blank, stored);
  const stored_scenes = complete_all(theatre.scenes, defaults.scene);
  if (Object.keys(stored_scenes).length === 0) {
    return complete_theatre({ ...stored, scenes: blank.scenes, styles: { ...blank.styles, ...stored.styles } });
  }
  const styles = complete_all(theatre.styles, defaults.style);
  const actors = complete_all(theatre.actors, defaults.actor);
  const listed_actors = each_once(actors);
  const groups = map_values(complete_all(theatre.groups, defaults.group), (group) => ({
    ...group,
    actors: listed_actors(group.actors),
  }));
  const listed_groups = each_once(groups);
  const scenes = map_values(stored_scenes, (scene) =>
    repair_entity(styles)({ ...scene, group_order: listed_groups(scene.group_order) }),
  );
  const ordered = theatre.scenes_order.filter((id) => Object.hasOwn(scenes, id));
  return with_groups_for_all({
    ...theatre,
    styles,
    scenes,
    scenes_order: [...new Set([...ordered, ...Object.keys(scenes)])],
    actors: map_values(actors, repair_entity(styles)),
    groups,
  });
}
