import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

type CloudVariableState = { visible?: boolean };

export const action_set_cv_visible = create_action<CloudVariableState>('cloud_variable/action_set_cv_visible');

/** The panel of the cloud variables. */
export const cloud_variable_state = create_reducer<CloudVariableState>({}, (on) => {
  on(action_set_cv_visible, assign_state);
});
