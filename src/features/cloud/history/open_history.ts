import { app_store } from '#app/store/app_store.ts';
import { set_task_func } from '#files/save/next_step_task.ts';
import { action_send_save_request } from '#files/save/save_actions.ts';
import { is_unsave_tpx } from '#files/save/saved_mark.ts';
import { is_save_running } from '#files/save/unsaved_changes.ts';
import { action_show_restore_history_page } from '../restore_history_list_state.ts';

/** The work is saved first, so that its present state is among the versions. */
export function open_history() {
  if (is_save_running()) return;
  const { project_state, userinfo_state } = app_store.get_state();
  const show = () => void app_store.dispatch(action_show_restore_history_page(true));
  if (userinfo_state.is_login && project_state.work_id && !is_unsave_tpx()) return show();
  set_task_func(show);
  app_store.dispatch(action_send_save_request({ is_save_as: false, has_next_step: true }));
}
