import { app_store } from '#app/store/app_store.ts';
import { has_course_or_guide } from '#app/url/url_params.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { is_running } from '#runtime/control/run_control.ts';
import { prepare_for_video } from '../prepare_for_video.ts';
import { set_tutorial_state } from '../tutorial_state.ts';

const HAD_VISITED = 'had_visited';

/** A link to a course or a guide is no first visit: the tutorial waits for the next one. */
export const is_first_visit = () => !has_course_or_guide() && page_storage.get(HAD_VISITED) !== 'true';

const mark_visited = () => page_storage.set(HAD_VISITED, 'true');

export const is_tutorial_due = () => is_first_visit() && app_store.get_state().common_state.ui_cfg?.guide === true;

/** On the first visit, to somebody who has no account yet. */
export function offer_tutorial() {
  const { dialog_state, userinfo_state } = app_store.get_state();
  if (!is_tutorial_due()) return;
  // Whoever follows an invitation is signing in just now, or plays already: the tutorial waits for the next visit.
  if (dialog_state.all_show_dialog.includes('sign_in') || is_running()) return;
  if (!userinfo_state.user_id)
    app_store.dispatch(set_tutorial_state({ new_player_guide: true, should_show_tips: true }));
  mark_visited();
}

/** From the help menu, so no hint needs to point there. */
export function start_tutorial() {
  if (prepare_for_video()) app_store.dispatch(set_tutorial_state({ new_player_guide: true }));
}

export function end_tutorial() {
  app_store.dispatch(set_tutorial_state({ new_player_guide: undefined, should_show_tips: undefined }));
}
