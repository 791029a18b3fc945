import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { set_task_func } from '#files/save/next_step_task.ts';
import { action_send_save_request, type SaveRequest } from '#files/save/save_actions.ts';
import { is_unsave_tpx } from '#files/save/saved_mark.ts';

export const is_saved_to_cloud = () => Boolean(app_store.get_state().project_state.work_id) && !is_unsave_tpx();

/** Saves the work to the cloud, and shows the dialog if that succeeds. */
export function show_after_save(dialog_type: string, entry?: SaveRequest['entry']) {
  set_task_func(() => app_store.dispatch(show_dialog({ dialog_type })));
  app_store.dispatch(action_send_save_request({ is_save_as: false, has_next_step: true, entry }));
}
