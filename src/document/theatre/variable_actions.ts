import { create_action } from '#app/store/actions.ts';
import type { VariableRecord } from '../project_document.ts';

type Change<K extends keyof VariableRecord> = { variable_id: string } & Pick<VariableRecord, K>;

export const action_add_variable_state = create_action<VariableRecord>('variable/add_variable_state');
export const action_delete_variable_state = create_action<string>('variable/delete_variable_state');
/** All variables and lists of a project, in place of those before. */
export const action_load_state_variable = create_action<Record<string, VariableRecord>>('variable/load_state_variable');

export const action_set_variable_name_state = create_action<Change<'name'>>('variable/set_variable_name_state');
export const action_set_variable_value_state = create_action<Change<'value'>>('variable/set_variable_value_state');
export const action_set_variable_theme_state = create_action<Change<'theme'>>('variable/set_variable_theme_state');
export const action_set_variable_visibility_state = create_action<Change<'visible'>>(
  'variable/set_variable_visibility_state',
);
export const action_set_variable_scale = create_action<Change<'scale'>>('variable/set_variable_scale');
export const action_set_variable_offset = create_action<Change<'offset'>>('variable/set_variable_offset');
export const action_set_variable_position = create_action<Change<'position'>>('variable/set_variable_position');

/** Ids of variables and lists as the panel shows them. */
export const action_update_variable_order = create_action<string[]>('variable/update_variable_order');
