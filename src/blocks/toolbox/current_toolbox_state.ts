import { create_action, create_reducer } from '#app/store/actions.ts';

type CurrentToolbox = { current_toolbox_name: string };

export const action_set_current_toolbox = create_action<CurrentToolbox>('toolbox/set_current_toolbox');

/** The category that the user selected last, by its key. */
export const current_toolbox_state = create_reducer<CurrentToolbox>({ current_toolbox_name: '' }, (on) => {
  on(action_set_current_toolbox, (_, current) => current);
});
