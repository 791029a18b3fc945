import { get_intl } from '#app/i18n/intl.ts';
import type { ConfirmDialogSetting } from './confirm_dialog.tsx';
import { close_confirm, show_confirm } from './show_confirm.ts';

type Answer = { text: string; data_report?: string };
type Removal = Pick<ConfirmDialogSetting, 'intl_title' | 'disable_close_btn'> & {
  /** Message ids of what else the removal brings. */
  tips?: (string | false | undefined)[];
  remove: Answer;
  keep: Answer;
  on_remove: () => void;
};

/** Removes something only when the user says so. */
export function ask_before_removal({ tips = [], remove, keep, on_remove, ...question }: Removal) {
  const confirm = () => {
    close_confirm();
    on_remove();
  };
  show_confirm({
    ...question,
    tip: tips.flatMap((id) => (id ? get_intl().formatMessage({ id }) : [])).join('\n'),
    disable_intl: true,
    btn_right: { ...remove, type: 'danger', callback: confirm },
    btn_left: { ...keep, is_cancel: true, callback: close_confirm },
  });
}

/** For what the user has made, such as a drawing or a tune: no library gives it back, and no undo. */
export const ask_to_remove_own = (name: string, tip?: string) => (on_remove: () => void) =>
  ask_before_removal({
    intl_title: get_intl().formatMessage({ id: 'audio/audio_panel/delete_title' }, { name }),
    tips: [tip],
    remove: { text: 'sprites/delete/delete' },
    keep: { text: 'sprites/delete/cancel' },
    on_remove,
  });
