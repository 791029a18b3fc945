import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { additions_have_ended } from '#document/additions.ts';
import { open_project_signal } from '#document/project_info.ts';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { export_save, is_in_file } from './export_save.ts';
import { take_next_step } from './next_step_task.ts';
import { save_to_file_and_cloud } from './save_to_file_and_cloud.ts';
import { has_more_to_lose } from './saved_mark.ts';
import { uses_cloud } from './uses_cloud.ts';

/** Asks whether to save before the pending next step, which closes or replaces the project. */
export function add_unsave_hint() {
  ask_to_save(take_next_step().run);
}

function ask_to_save(go_on = () => {}) {
  const button = (name: string, label: string, callback: () => void) => ({
    text: `project_unsave/${name}`,
    data_report: `保存确认-${label}`,
    callback() {
      close_confirm();
      callback();
    },
  });
  show_confirm({
    title: 'project_unsave/title',
    tip: 'project_unsave/hint',
    disable_close_btn: true,
    btn_left: { ...button('cancel', '取消', () => {}), is_cancel: true },
    btn_mid: button('unsave', '不保存', go_on),
    btn_right: button('save', '保存', () => save_and_go_on(go_on)),
  });
}

/** While a save runs, nothing may take the project's place or save it a second time. */
export function is_save_running() {
  const { is_saving } = app_store.get_state().save_state;
  if (is_saving) app_store.dispatch(show_toast({ content: 'wait_for_saving' }));
  return is_saving;
}

/** The cloud may be out of reach for days. */
function ask_to_leave_with_file(go_on: () => void) {
  const answer = (callback: () => void) => () => {
    close_confirm();
    callback();
  };
  show_confirm({
    tip: 'project_unsave/only_in_file',
    btn_left: { text: 'project_unsave/cancel', is_cancel: true, callback: answer(() => {}) },
    btn_right: { text: 'save_fail/confirm', callback: answer(go_on) },
  });
}

/** A save that fails or is given up gives up the next step too. What was edited meanwhile is asked about again. */
async function save_and_go_on(go_on: () => void) {
  const project = open_project_signal();
  await additions_have_ended();
  if (project.aborted) return;
  // A browser does not tell whether a file was kept: there, whoever has no account is asked to sign in.
  const is_saved =
    is_desktop_app() && !uses_cloud()
      ? await export_save(true)
      : await save_to_file_and_cloud({ show_toast_on_success: true });
  if (is_saved && has_more_to_lose()) ask_to_save(go_on);
  else if (is_saved) go_on();
  else if (uses_cloud() && !project.aborted && is_in_file()) ask_to_leave_with_file(go_on);
}
