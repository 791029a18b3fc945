/** The lab's own texts in the editor's notices and questions. */

import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { lab_text } from '../ai_text.ts';
import { sanitize_lab_name } from './names.ts';

export const show_lab_notice = (id: string, type?: 'success' | 'error', values?: Record<string, number>) =>
  void app_store.dispatch(show_toast({ content: lab_text(id, values), type, disable_intl: true }));

/** The name that a typed text gives. Tells the user where it is not what was typed. */
export function take_lab_name(typed: string, previous: string, taken?: readonly string[]) {
  const { name, notice } = sanitize_lab_name(typed, previous, taken);
  if (notice) show_lab_notice(notice.id, notice.type);
  return name;
}

type Question = {
  /** Finished texts. */
  title: string;
  content: string;
  /** Message id of the button that says yes. */
  yes: string;
  is_dangerous?: boolean;
  /** Without it there is nothing to decide, and no button to cancel. */
  on_yes?(): void;
};

export function show_lab_confirm({ title, content, yes, is_dangerous, on_yes }: Question) {
  const confirm = () => {
    close_confirm();
    on_yes?.();
  };
  show_confirm(
    {
      intl_title: title,
      tip: content,
      btn_right: { text: lab_text(yes), type: is_dangerous ? 'danger' : 'primary', callback: confirm },
      btn_left: on_yes && { text: lab_text('cancel'), callback: close_confirm },
    },
    { disable_intl: true },
  );
}
