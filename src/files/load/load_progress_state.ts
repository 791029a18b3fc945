import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

type LoadProgress = {
  /** How many images the project has, and how many are there. */
  load_resource: number;
  loaded_resource: number;
  /** The user has given up the load. */
  is_cancel: boolean;
};

export const action_set_load_resource_state = create_action<Partial<LoadProgress>>('load_progress/set_load_resource');
export const action_add_load_resource_state = create_action('load_progress/add_load_resource');
export const action_set_cancel_resource_state = create_action('load_progress/set_cancel_resource');

/** How far the load of a project has come. */
export const load_progress_state = create_reducer<LoadProgress>(
  { load_resource: 0, loaded_resource: 0, is_cancel: false },
  (on) => {
    on(action_set_load_resource_state, assign_state);
    on(action_add_load_resource_state, (state) => ({ ...state, loaded_resource: state.loaded_resource + 1 }));
    on(action_set_cancel_resource_state, (state) => ({ ...state, is_cancel: true }));
  },
);
