import type { ConfirmDialogSetting } from './confirm_dialog.tsx';
import { close_confirm, show_confirm } from './show_confirm.ts';

type Answer = { text: string; data_report?: string };
type Removal = Pick<ConfirmDialogSetting, 'intl_title' | 'tip' | 'disable_close_btn'> & {
  remove: Answer;
  keep: Answer;
  on_remove: () => void;
};

/** Removes something only when the user says so. */
export function ask_before_removal({ remove, keep, on_remove, ...question }: Removal) {
  const confirm = () => {
    close_confirm();
    on_remove();
  };
  show_confirm({
    ...question,
    btn_right: { ...remove, type: 'danger', callback: confirm },
    btn_left: { ...keep, is_cancel: true, callback: close_confirm },
  });
}
