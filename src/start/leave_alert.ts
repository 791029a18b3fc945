import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { finish_typing } from '#app/utils/finish_typing.ts';
import { is_history_preview } from '#features/cloud/history/history_page_bridge.ts';
import { is_unsave_tpx } from '#files/save/saved_mark.ts';
import { has_draft } from '#ui_kit/drafts.ts';

/** A browser asks before it leaves a page with changes that nobody has saved. The desktop window has a question of its own. */
export function install_leave_alert() {
  const is_on = () => app_store.get_state().common_state.ui_cfg?.leave_alert;
  if (!is_on() || is_desktop_app() || is_history_preview()) return;
  const ask = (event: BeforeUnloadEvent) => {
    finish_typing();
    if (is_on() && (is_unsave_tpx() || has_draft())) event.preventDefault();
  };
  window.addEventListener('beforeunload', ask, true);
}
