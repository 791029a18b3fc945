import { init_analytics } from '#app/reports/analytics.ts';
import { install_text_key_guard } from '#editor/frame/text_key_guard.ts';
import { init_account, refresh_user_info } from '#features/cloud/account_session.ts';
import { set_orientation_info } from '#runtime/control/orientation.ts';
import { load_editor_font } from '#start/load_editor_font.ts';
import { watch_writing } from '#ui_kit/dialogs/dialog_keys.ts';
import { init_acceptance_test_hooks } from './acceptance_test_hooks.ts';
import { await_first_load } from './first_load_tasks.ts';
import { install_leave_alert } from './leave_alert.ts';
import { open_content } from './open_content.ts';
import { report_preferences } from './opening_reports.ts';
import { install_test_tools } from './test_tools.ts';
import { translate_new_project } from './translate_new_project.ts';

/** Programs ask how a tablet is held. */
function follow_orientation() {
  window.addEventListener('deviceorientation', ({ beta, gamma }) => {
    if (beta !== null && gamma !== null) set_orientation_info({ beta, gamma });
  });
}

/** Once, when the editor's window has been drawn for the first time. */
export function start_window(set_language: (code: string) => Promise<void>) {
  init_analytics();
  const user_is_known = init_account().then(
    () => refresh_user_info(true),
    (error) => console.warn('The account could not be started', error),
  );
  await_first_load(user_is_known);
  load_editor_font().catch((error) => console.warn('The font could not be loaded', error));
  void open_content(set_language);
  follow_orientation();
  install_leave_alert();
  install_test_tools();
  report_preferences();
  install_text_key_guard();
  watch_writing();
  translate_new_project();
  init_acceptance_test_hooks();
}
