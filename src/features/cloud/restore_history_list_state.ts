import { create_action, create_reducer } from '#app/store/actions.ts';

export const action_show_restore_history_page = create_action<boolean>('history_list/action_show_restore_history_page');
/** The share code of the version that the preview shows. */
export const action_set_selected_code = create_action<string>('history_list/action_set_selected_code');

export const restore_history_list_state = create_reducer({ show_restore_history_page: false, code: '' }, (on) => {
  // The code of another work's version must not be previewed at the next opening.
  on(action_show_restore_history_page, (_, show_restore_history_page) => ({ show_restore_history_page, code: '' }));
  on(action_set_selected_code, (state, code) => ({ ...state, code }));
});
