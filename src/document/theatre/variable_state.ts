import { create_reducer } from '#app/store/actions.ts';
import type { VariableRecord } from '../project_document.ts';
import * as actions from './variable_actions.ts';

type VariableState = Record<string, VariableRecord>;

function change_variable(state: VariableState, { variable_id, ...change }: { variable_id: string }): VariableState {
  const variable = state[variable_id];
  return variable ? { ...state, [variable_id]: { ...variable, ...change } } : state;
}

/** The variables and lists of the project, global and local. */
export const variable_state = create_reducer<VariableState>({}, (on) => {
  on(actions.action_load_state_variable, (_, variables) => variables);
  on(actions.action_add_variable_state, (state, variable) => ({ ...state, [variable.id]: variable }));
  on(actions.action_delete_variable_state, (state, id) => {
    const { [id]: _, ...others } = state;
    return others;
  });
  on(actions.action_set_variable_name_state, change_variable);
  on(actions.action_set_variable_value_state, change_variable);
  on(actions.action_set_variable_theme_state, change_variable);
  on(actions.action_set_variable_visibility_state, change_variable);
  on(actions.action_set_variable_scale, change_variable);
  on(actions.action_set_variable_offset, change_variable);
  on(actions.action_set_variable_position, change_variable);
});
