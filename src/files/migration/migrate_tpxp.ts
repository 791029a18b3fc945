import { stage_size } from '#document/stage_size.ts';
import { add_parent_ids, mark_controller_shadows } from './block_data_steps.ts';
import { convert_procedures } from './old_procedures.ts';
import { type OldTpxp, scripts_of } from './old_tpx.ts';
import { rename_blocks, renames_of_version_17, renames_of_version_18 } from './renamed_blocks.ts';
import { type MigrationNotice, type MigrationStep, run_steps } from './run_steps.ts';
import * as steps from './steps.ts';

/** Packages do not say how large their stage was. */
const SIZE = stage_size.portrait;

/** Version -> what makes a package of that version one of the next. */
const TPXP_MIGRATION_STEPS: Record<number, MigrationStep<OldTpxp> | undefined> = {
  11: ({ theatre }) => steps.renew_repeated_ids([theatre.entity]),
  12: ({ theatre }) => {
    delete theatre.entity.xml_image;
  },
  13: ({ theatre }) => convert_procedures(scripts_of(theatre.entity)),
  14: steps.split_urls,
  15: ({ theatre }, notices) => {
    if (steps.upgrade_inputs_and_messages([theatre.entity])) notices.add('broadcast_modified');
  },
  16: (tpxp) => steps.expand_style_collections([tpxp.theatre.entity], tpxp),
  17: ({ theatre }) => rename_blocks(scripts_of(theatre.entity), renames_of_version_17),
  18: ({ theatre }) => {
    const has_timer = steps.uses_timer([theatre.entity]);
    rename_blocks(scripts_of(theatre.entity), renames_of_version_18);
    theatre.timer = has_timer ? steps.add_timer(theatre.entity, SIZE) : {};
  },
  19: ({ theatre }) => steps.scripts_to_block_data(theatre.entity),
  20: ({ theatre, variables = {} }) => {
    steps.turn_other_way([theatre.entity]);
    steps.move_origin_to_centre([...Object.values(variables), theatre.timer ?? {}], SIZE);
  },
  21: (tpxp) => {
    const { entity } = tpxp.theatre;
    steps.renew_midi_ids([entity], tpxp);
    steps.complete_toolbox(tpxp);
    if (entity.actors) delete entity.actors;
    else entity.scene = '';
  },
  22: ({ theatre }) => theatre.entity.block_data_json && add_parent_ids(theatre.entity.block_data_json),
  23: ({ theatre }) => theatre.entity.block_data_json && mark_controller_shadows(theatre.entity.block_data_json),
  24: steps.complete_toolbox,
};

/** As `migrate_tpx`, for the package of one actor or scene. */
export const migrate_tpxp = (tpxp: OldTpxp, notices = new Set<MigrationNotice>()) =>
  run_steps(tpxp, TPXP_MIGRATION_STEPS, notices);
