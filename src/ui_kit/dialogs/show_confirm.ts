import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import type { ConfirmDialogSetting } from './confirm_dialog.tsx';

/** With `disable_intl` the buttons' texts are finished ones, too. */
export function show_confirm(confirm_dialog_setting: ConfirmDialogSetting, options?: { disable_intl: true }) {
  app_store.dispatch(set_dialog_props({ confirm_dialog_setting }));
  app_store.dispatch(show_dialog({ dialog_type: 'confirm', ...options }));
}

export const close_confirm = () => void app_store.dispatch(close_dialog({ dialog_type: 'confirm' }));
