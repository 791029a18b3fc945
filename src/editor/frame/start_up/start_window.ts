import { init_analytics } from '#app/reports/analytics.ts';
import { init_acceptance_test_hooks } from '#app/start/acceptance_test_hooks.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { select_entity_by_id } from '../select_entity.ts';
import { install_undo_key_guard } from '../undo_key_guard.ts';
import { await_first_load } from './first_load_tasks.ts';
import { install_leave_alert } from './leave_alert.ts';
import { open_content } from './open_content.ts';
import { report_preferences } from './opening_reports.ts';
import { install_test_tools } from './test_tools.ts';

/** Once, when the editor's window has been drawn for the first time. */
export function start_window(set_language: (code: string) => Promise<void>) {
  connect_editor_parts({ select_entity_by_id });
  init_analytics();
  await_first_load();
  open_content(set_language);
  install_leave_alert();
  install_test_tools();
  report_preferences();
  install_undo_key_guard();
  init_acceptance_test_hooks();
}
