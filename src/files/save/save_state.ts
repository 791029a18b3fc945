import { assign_state, create_reducer } from '#app/store/actions.ts';
import * as actions from './save_actions.ts';

const idle = { is_saving: false, save_resource: 0, saved_resource: 0 };

export const save_state = create_reducer(idle, (on) => {
  on(actions.action_set_is_saving_state, () => ({ ...idle, is_saving: true }));
  on(actions.action_set_save_end_state, () => idle);
  on(actions.action_set_save_resource_state, assign_state);
  on(actions.action_add_save_resource_state, (state) => ({ ...state, saved_resource: state.saved_resource + 1 }));
});
