import { empty_block_data } from '#document/builders/entity_of_now.ts';
import { map_values } from '#document/builders/map_values.ts';
import { new_single_actor_group } from '#document/entities/new_records.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import type { ActorRecord, SceneRecord, StyleRecord, TheatreRecord } from '#document/project_document.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import * as defaults from '#document/templates/record_defaults.ts';
import type { BlockDataJson, BlockRecord } from '#plyk';
import { complete, complete_all, is_record, only_records } from './complete_record.ts';

function complete_scripts(stored: BlockDataJson): BlockDataJson {
  const scripts = complete<BlockDataJson>(empty_block_data(), stored);
  const keys = Object.keys(defaults.block()) as (keyof BlockRecord)[];
  const is_complete = (block: BlockRecord) => is_record(block) && keys.every((key) => (block[key] ?? null) !== null);
  // Nearly always: a copy of thousands of blocks takes longer than everything else here.
  if (is_record(scripts.blocks) && Object.values(scripts.blocks).every(is_complete)) return scripts;
  const repair = (block: BlockRecord) =>
    is_complete(block) ? block : complete(defaults.block() as BlockRecord, block);
  return { ...scripts, blocks: map_values(only_records<BlockRecord>(scripts.blocks), repair) };
}

/** What a list names twice would be shown twice, or a hundred thousand times. */
const once = (ids: string[]) => [...new Set(ids)];

/** An entity wears one of its own styles. */
export const repair_entity =
  (styles: Record<string, StyleRecord>) =>
  <E extends ActorRecord | SceneRecord>(entity: E): E => ({
    ...entity,
    styles: once(entity.styles),
    current_style_id: entity.styles.includes(entity.current_style_id)
      ? entity.current_style_id
      : (entity.styles.find((id) => styles[id]) ?? ''),
    block_data_json: complete_scripts(entity.block_data_json),
  });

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

/** Gives a theatre everything that stage and panels rely on. */
export function complete_theatre(stored: Partial<TheatreRecord>): TheatreRecord {
  const { current_entity, current_scene, ...blank } = get_blank_project_tpx().theatre;
  const theatre = complete<TheatreRecord>(blank, stored);
  const styles = complete_all(theatre.styles, defaults.style);
  const scenes = map_values(complete_all(theatre.scenes, defaults.scene), (scene) =>
    repair_entity(styles)({ ...scene, group_order: once(scene.group_order) }),
  );
  const ordered = (stored.scenes_order ?? []).filter((id) => scenes[id]);
  return with_groups_for_all({
    ...theatre,
    styles,
    scenes,
    scenes_order: [...new Set([...ordered, ...Object.keys(scenes)])],
    actors: map_values(complete_all(theatre.actors, defaults.actor), repair_entity(styles)),
    groups: map_values(complete_all(theatre.groups, defaults.group), (group) => ({
      ...group,
      actors: once(group.actors),
    })),
  });
}
