import { app_store } from '#app/store/app_store.ts';
import { is_unsave_tpx } from '#files/save/saved_mark.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { is_at_work } from '#runtime/control/run_control.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { action_show_restore_history_page } from '../restore_history_list_state.ts';
import { save_to_cloud } from '../save/save_to_cloud.ts';

/** The work is saved first, so that its present state is among the versions. Whoever plays or draws by then goes on. */
export async function open_history() {
  if (is_save_running()) return;
  const { project_state, userinfo_state } = app_store.get_state();
  const is_saved = userinfo_state.is_login && project_state.work_id && !is_unsave_tpx();
  if (is_saved || ((await save_to_cloud()) && !is_at_work() && !has_draft()))
    app_store.dispatch(action_show_restore_history_page(true));
}
