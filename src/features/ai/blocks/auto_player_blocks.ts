/*
 * Declares the blocks of the auto player as one table, from block type to shape, inputs and menus.
 * Most entries are fixed statements, caps or reporters; three of them pass through with_items,
 * which lets the user add and remove numbered inputs. The menus of models, procedures and
 * variables come from the data provider through functions, so they are read when a menu needs them
 * and not when this table is built.
 */
import {
  body,
  head_icon_field,
  menu,
  number,
  number_shadow,
  project_menu,
  row_end,
} from '#blocks/definitions/building/arguments.ts';
import {
  blocks_of,
  cap,
  hat_around,
  type MenuRecord,
  reporter,
  statement,
} from '#blocks/definitions/building/block_table.ts';
import { type InputPart, socket } from '#blocks/definitions/building/changing_inputs.ts';
import { choices, option } from '#blocks/definitions/building/options.ts';
import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';
import type { ReferenceKind } from '#document/references/entity_reference_fields.ts';
import { type DropdownOption, FieldDropdown } from '#plyk';
import { with_items } from './item_list_blocks.ts';

/** The action that calls no procedure. */
export const NO_ACTION = 'auto_player_no_action';

/**
 * The last argument picks the preselected option: the final one in the list, so a model menu with
 * "Old" and "New" starts on "New". It is a function because the length of the list can change.
 */
const newest_of = (name: string, kind: ReferenceKind, options: () => DropdownOption[]) =>
  project_menu(name, kind, options, () => options().length - 1);

const model = newest_of('model_name', 'model', () => provider().get_models_dropdown());
/**
 * The entry for no action comes first, so the menu has a choice even in a project without
 * procedures, and new action rows start on it.
 */
const actions = () => [option('NO_ACTION', NO_ACTION), ...provider().get_procedures()];

/**
 * Bounds both the rows that a block can grow to and the menu records declared for them below, so
 * the two stay in step. items_of in block_arguments.ts reads indexes 0 to 4 only, so a higher
 * limit here needs a higher one there.
 */
const MOST_ACTIONS = 5;
const action_menu: MenuRecord = { names: ['procedure'] };

/**
 * The row and the field in it have different names: the row is ACTION_DUMMY0, the field ACTION0.
 * The menus of auto_player_set_action are keyed by the field's name, so the two must change
 * together.
 */
const action = (index: number): InputPart => ({
  name: `ACTION_DUMMY${index}`,
  lasting: true,
  append: (block) =>
    block
      .append_dummy_input(`ACTION_DUMMY${index}`)
      .append_field(new FieldDropdown({ menu_generator_advanced: actions }), `ACTION${index}`),
});

/**
 * The growing blocks number their inputs from 0. A new auto_player_init_new_model has LAYER0 alone
 * and can grow to LAYER3. For auto_player_set_action, menu records for all five possible fields
 * are declared up front, because the rows themselves come and go with the item count.
 */
export const auto_player_blocks = blocks_of('AI_GAME_HUE', {
  auto_player_on_ai_ready: hat_around('AUTO_PLAYER_ON_AI_READY', head_icon_field('BLOCK_AI_HEAD_ICON'), row_end, body),
  auto_player_run_game_ai: statement('AUTO_PLAYER_RUN_GAME_AI'),
  auto_player_actor_die: statement('AUTO_PLAYER_ACTOR_DIE'),
  auto_player_actor_is_dead: reporter('Boolean', 'AUTO_PLAYER_ACTOR_IS_DEAD'),
  auto_player_init_new_model: with_items(
    statement('AUTO_PLAYER_INIT_NEW_MODEL', model, number('input', 2, '1,5,1'), number('output', 2, '1,5,1')),
    { start: 1, most: 4 },
    (index) => socket(`LAYER${index}`, 'Number', number_shadow(4, '1,9,1')),
  ),
  auto_player_use_model_supervised: statement('AUTO_PLAYER_USE_MODEL_SUPERVISED', model),
  auto_player_use_model_unsupervised: statement(
    'AUTO_PLAYER_USE_MODEL_UNSUPERVISED',
    menu('actor_num', () => ['5', '10', '20', '50', '100'].map((count) => [count, count])),
    model,
  ),
  auto_player_train_save_restart: cap(
    'AUTO_PLAYER_TRAIN_SAVE_RESTART',
    menu('algorithm_name', choices(['EVOLUTION', 'evolution'], ['BACKPROPAGATION', 'backPropagation'])),
    model,
  ),
  auto_player_set_feature: with_items(statement('AUTO_PLAYER_SET_FEATURE'), { start: 2, most: 5 }, (index) =>
    socket(`FEATURE${index}`, ['Number', 'Array'], number_shadow(0, '', 'allow_text="true"')),
  ),
  auto_player_set_action: {
    ...with_items(statement('AUTO_PLAYER_SET_ACTION'), { start: 2, most: MOST_ACTIONS }, action),
    menus: Object.fromEntries(Array.from({ length: MOST_ACTIONS }, (_, index) => [`ACTION${index}`, action_menu])),
  },
  auto_player_make_decision: statement('AUTO_PLAYER_MAKE_DECISION'),
  auto_player_record_features_for_action: statement(
    'AUTO_PLAYER_RECORD_FEATURES_FOR_ACTION',
    project_menu('procedure_name', 'procedure', actions),
  ),
  auto_player_record_score_and_delete_actor: cap(
    'AUTO_PLAYER_RECORD_SCORE_AND_DELETE_ACTOR',
    newest_of('val_name', 'variable', () => provider().get_variables_dropdown('any')),
  ),

  // Of older projects; the toolbox does not offer it.
  procedures_dropdown: reporter('String', 'PROCEDURES_DROPDOWN', project_menu('procedure_name', 'procedure', actions)),
});
