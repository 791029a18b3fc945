import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { set_sign_in_close_callback, set_sign_in_success_callback } from '#features/cloud/sign_in_callbacks.ts';
import { is_save_running } from '#files/save/unsaved_changes.ts';
import { is_saved_to_cloud, show_after_save } from '../show_after_save.ts';

/** The id of the toast that a conversion shrinks to. */
export const CONVERSION_TOAST = 'convert_to_exe';

const show = (dialog_type: string) => void app_store.dispatch(show_dialog({ dialog_type }));

function show_when_saved() {
  if (is_saved_to_cloud()) show('convert_to_exe');
  else if (!is_save_running()) show_after_save('convert_to_exe');
}

/** Restores a conversion that is shrunk. A new one needs a user, and a work that is saved to the cloud. */
export function open_convert_to_exe_dialog() {
  const { toast_state, userinfo_state } = app_store.get_state();
  if (toast_state.toasts.some(({ id }) => id === CONVERSION_TOAST)) return show('convert_to_exe');
  if (userinfo_state.is_login) return show_when_saved();
  const content = 'material_dialog/toast/convert_to_exe/sign_in_fail';
  set_sign_in_close_callback(() => app_store.dispatch(show_toast({ content, type: 'notice' })));
  set_sign_in_success_callback(show_when_saved);
  show('sign_in');
}
