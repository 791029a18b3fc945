import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';

/** A text of the painter in the editor's language. */
export const getMessage = (id: string) => get_domain_messages(MessageDomain.MidiPainter).messages[id] ?? id;

const questions = {
  close: { ok: 'dialog/close/btn/ok', cancel: 'dialog/close/btn/cancel' },
  clear: { ok: 'dialog/clear/btn/ok', cancel: 'dialog/clear/btn/cancel' },
  add: { ok: 'panel/add', cancel: 'dialog/close/btn/cancel' },
};

/** Asks before notes are given up. */
export function ask_first(question: keyof typeof questions, go_on: () => void) {
  const text = (id: string) => getMessage(`midi/painter/${id}`);
  const dispose = ZuiDialog.warning({
    top: 'center',
    title: text(`dialog/${question}/header`),
    content: text(`dialog/${question}/content`),
    okText: text(questions[question].ok),
    cancelText: text(questions[question].cancel),
    onCancel: () => dispose(),
    onEscape: () => dispose(),
    onOk() {
      dispose();
      go_on();
    },
  });
}
