import { is_debug_on } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { hide_snackbar, show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { save_quietly } from './export_save.ts';
import { save_to_file_and_cloud } from './save_to_file_and_cloud.ts';
import { get_save_mark, is_unsave_tpx, set_saved_mark } from './saved_mark.ts';
import { uses_cloud } from './uses_cloud.ts';

let interval = 300_000;
let timer: ReturnType<typeof setTimeout> | undefined;

/** The reminder to save comes once for each project. */
let is_reminder_due = true;
const NOTICE = 'timed_save';

const log = (text: string) => is_debug_on() && console.log(text);

/** Restarts the time until the next save. With `reset_mark` the project counts as saved the way it is now. */
export function init_timed_save(reset_mark = false) {
  if (reset_mark) set_saved_mark(get_save_mark());
  install_debug_hook();
  clearTimeout(timer);
  const { common_state, project_state } = app_store.get_state();
  const { save, auto_save } = common_state.ui_cfg ?? {};
  if (!save || !auto_save || project_state.is_coll_work) return;
  timer = setTimeout(() => {
    void save_if_changed();
    init_timed_save();
  }, interval);
}

/** Lets testers wait less. */
function install_debug_hook() {
  if (!is_debug_on() || 'test_change_timed_auto_save_timeout' in window) return;
  Object.assign(window, {
    test_change_timed_auto_save_timeout(ms: number) {
      interval = ms;
      console.log('auto save stop');
      clearTimeout(timer);
      console.log('auto save start, step is', interval);
      init_timed_save();
    },
  });
}

async function save_if_changed() {
  const { save_state, loader_state, project_state, userinfo_state } = app_store.get_state();
  if (save_state.is_saving || loader_state.is_show) return log('is saving or tpx not load done');
  // Without an account the file is the only copy: "Do not save" must still give the old one back.
  if (editor_parts.is_project_name_editing() || !is_unsave_tpx() || !userinfo_state.user_id) {
    return log('user is editing or tpx not change or user not login in');
  }
  log('auto save');
  if (!project_state.work_id) remind();
  else if (uses_cloud()) await save_to_file_and_cloud({ is_timed_task: true });
  else await save_quietly();
}

function remind() {
  if (!is_reminder_due || editor_parts.get_current_guide_id()) return;
  is_reminder_due = false;
  show_timed_auto_save_snackbar('save_snackbar/timed_auto_save_info');
}

/** It stays until it is closed, or until a save makes it untrue. A later one takes its place. */
export function show_timed_auto_save_snackbar(content: string) {
  hide_timed_auto_save_snackbar();
  app_store.dispatch(show_snackbar({ id: NOTICE, title: '', content, timeout: false, type: 'save' }));
}

/** With `reset` another project is open, which may be reminded of again. */
export function hide_timed_auto_save_snackbar(reset = false) {
  app_store.dispatch(hide_snackbar(NOTICE));
  if (reset) is_reminder_due = true;
}
