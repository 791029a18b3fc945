import type { Pause } from '#app/utils/create_pause.ts';
import { new_single_actor_group } from '#document/entities/new_records.ts';
import type { GroupRecord, Size } from '#document/project_document.ts';
import type { BlockDataJson } from '#plyk';
import { add_parent_ids, mark_controller_shadows, remove_procedure_params } from './block_data_steps.ts';
import { convert_procedures } from './old_procedures.ts';
import { type OldEntity, type OldTpx, scripts_of } from './old_tpx.ts';
import { rename_blocks, renames_of_version_17, renames_of_version_18 } from './renamed_blocks.ts';
import { type MigrationNotice, type MigrationStep, run_steps } from './run_steps.ts';
import * as steps from './steps.ts';

type Step = MigrationStep<OldTpx>;

const entities_of = ({ theatre }: OldTpx): OldEntity[] => [
  ...Object.values(theatre.actors),
  ...Object.values(theatre.scenes),
];
const stage_size_of = ({ width = 620, height = 900 }: OldTpx): Size => ({ width, height });

const change_block_data = (tpx: OldTpx, change: (scripts: BlockDataJson) => void) => {
  for (const { block_data_json } of entities_of(tpx)) if (block_data_json) change(block_data_json);
};

/** A single one may have thousands of blocks. */
async function in_turn(tpx: OldTpx, pause: Pause, change: (entity: OldEntity) => void) {
  for (const entity of entities_of(tpx)) {
    change(entity);
    await pause();
  }
}

/** Every actor gets a group of its own; the last actor of a scene is on top. */
function add_groups({ theatre }: OldTpx) {
  const groups: Record<string, GroupRecord> = {};
  for (const [scene_id, scene] of Object.entries(theatre.scenes)) {
    const own = (scene.actors ?? []).map((actor_id) => new_single_actor_group(actor_id, scene_id));
    for (const group of own) groups[group.id] = group;
    scene.group_order = own.map(({ id }) => id).reverse();
  }
  theatre.groups = groups;
}

/** Actors and groups know their scene; those that no scene lists are left behind. */
function bind_to_scenes({ theatre }: OldTpx) {
  const actors: Record<string, OldEntity> = {};
  const groups: Record<string, GroupRecord> = {};
  for (const [scene_id, scene] of Object.entries(theatre.scenes)) {
    for (const id of scene.actors ?? []) {
      const actor = theatre.actors[id];
      if (actor) actors[id] = { ...actor, scene: scene_id };
    }
    for (const id of scene.group_order ?? []) {
      const group = theatre.groups?.[id];
      if (group) groups[id] = { ...group, scene: scene_id };
    }
    delete scene.actors;
  }
  Object.assign(theatre, { actors, groups });
  delete theatre.current_entity;
  delete theatre.current_scene;
}

/** Version -> what makes a document of that version one of the next. */
const TPX_MIGRATION_STEPS: Record<number, Step | undefined> = {
  11: (tpx) => steps.renew_repeated_ids(entities_of(tpx)),
  12: (tpx) => {
    for (const entity of entities_of(tpx)) delete entity.xml_image;
  },
  13: (tpx, _, pause) => in_turn(tpx, pause, (entity) => convert_procedures(scripts_of(entity))),
  14: steps.split_urls,
  15: async (tpx, notices, pause) => {
    await in_turn(tpx, pause, scripts_of);
    if (steps.upgrade_inputs_and_messages(entities_of(tpx))) notices.add('broadcast_modified');
    tpx.variable_order ??= Object.keys(tpx.variables ?? {});
    tpx.audio_order ??= Object.keys(tpx.audio ?? {});
  },
  16: (tpx) => {
    steps.expand_style_collections(entities_of(tpx), tpx);
    for (const style of Object.values(tpx.theatre.styles ?? {})) {
      if (style.rotate_center) style.pivot = { ...style.rotate_center };
    }
    add_groups(tpx);
  },
  17: (tpx, _, pause) => in_turn(tpx, pause, (entity) => rename_blocks(scripts_of(entity), renames_of_version_17)),
  18: (tpx) => {
    const has_timer = steps.uses_timer(entities_of(tpx));
    for (const entity of entities_of(tpx)) rename_blocks(scripts_of(entity), renames_of_version_18);
    const [first_scene] = Object.values(tpx.theatre.scenes);
    tpx.theatre.timer = has_timer && first_scene ? steps.add_timer(first_scene, stage_size_of(tpx)) : {};
    tpx.midimusic ??= [];
    tpx.midi_order ??= [];
    tpx.work_source_label = 0;
  },
  19: (tpx, _, pause) => in_turn(tpx, pause, steps.scripts_to_block_data),
  20: (tpx) => {
    steps.turn_other_way(Object.values(tpx.theatre.actors));
    change_block_data(tpx, remove_procedure_params);
    const { variables = {}, cloud_variables = {}, theatre } = tpx;
    const placed = [...Object.values(variables), ...Object.values(cloud_variables), theatre.timer ?? {}];
    steps.move_origin_to_centre(placed, stage_size_of(tpx));
  },
  21: (tpx) => {
    steps.renew_midi_ids(entities_of(tpx), tpx);
    steps.complete_toolbox(tpx);
    bind_to_scenes(tpx);
    tpx.size = stage_size_of(tpx);
    delete tpx.width;
    delete tpx.height;
    tpx.broadcasts ??= {};
  },
  22: (tpx) => change_block_data(tpx, add_parent_ids),
  23: (tpx) => change_block_data(tpx, mark_controller_shadows),
  24: steps.complete_toolbox,
};

/**
 * Brings a document of an older version up to date. It changes the document that it is given, and rejects when a script
 * cannot be read.
 */
export const migrate_tpx = (tpx: OldTpx, notices = new Set<MigrationNotice>(), pause?: Pause) =>
  run_steps(tpx, TPX_MIGRATION_STEPS, notices, pause);
