import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import type { ConfirmDialogSetting } from './confirm_dialog.tsx';

type Answer = { text: string; data_report?: string };
type Removal = Pick<ConfirmDialogSetting, 'intl_title' | 'tip' | 'disable_close_btn'> & {
  remove: Answer;
  keep: Answer;
  on_remove: () => void;
};

/** Removes something only when the user says so. */
export function ask_before_removal({ remove, keep, on_remove, ...question }: Removal) {
  const close = () => app_store.dispatch(close_dialog({ dialog_type: 'confirm' }));
  const confirm = () => {
    close();
    on_remove();
  };
  const confirm_dialog_setting: ConfirmDialogSetting = {
    ...question,
    btn_right: { ...remove, type: 'danger', callback: confirm },
    btn_left: { ...keep, callback: close },
  };
  app_store.dispatch(set_dialog_props({ confirm_dialog_setting }));
  app_store.dispatch(show_dialog({ dialog_type: 'confirm' }));
}
