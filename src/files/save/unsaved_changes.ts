import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { export_save } from './export_save.ts';
import { clear_next_step, run_next_step } from './next_step_task.ts';
import { save_to_file_and_cloud } from './save_to_file_and_cloud.ts';
import { saves_to_cloud } from './saves_to_cloud.ts';

/** Asks whether to save before the pending next step, which closes or replaces the project. */
export function add_unsave_hint() {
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
    btn_left: { ...button('cancel', '取消', clear_next_step), is_cancel: true },
    btn_mid: button('unsave', '不保存', run_next_step),
    btn_right: button('save', '保存', save_and_go_on),
  });
}

/** While a save runs, nothing may take the project's place or save it a second time. */
export function is_save_running() {
  const { is_saving } = app_store.get_state().save_state;
  if (is_saving) app_store.dispatch(show_toast({ content: 'wait_for_saving' }));
  return is_saving;
}

/** The next step runs only when the project is written; a save that the user gives up gives up the step too. */
async function save_and_go_on() {
  if (saves_to_cloud()) await save_to_file_and_cloud({ has_next_step: true, show_toast_on_success: true });
  else if (await export_save(true)) run_next_step();
  else clear_next_step();
}
