import { has_user } from '#app/ask_to_sign_in.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { is_missing_here } from '../is_missing_here.ts';
import { is_saved_to_cloud, show_after_save } from '../show_after_save.ts';

/** The id of the toast that a conversion shrinks to. */
export const CONVERSION_TOAST = 'convert_to_exe';

/** Restores a conversion that is shrunk. A new one needs a user, and a work that is saved to the cloud. */
export async function open_convert_to_exe_dialog() {
  if (is_missing_here('convert_to_exe')) return;
  const is_shrunk = app_store.get_state().toast_state.toasts.some(({ id }) => id === CONVERSION_TOAST);
  if (!is_shrunk && !(await has_user())) {
    const content = 'material_dialog/toast/convert_to_exe/sign_in_fail';
    return void app_store.dispatch(show_toast({ content, type: 'notice' }));
  }
  if (is_shrunk || is_saved_to_cloud()) app_store.dispatch(show_dialog({ dialog_type: 'convert_to_exe' }));
  else if (!is_save_running()) await show_after_save('convert_to_exe');
}
