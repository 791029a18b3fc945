import { cancelled, put, take } from 'typed-redux-saga';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { close_confirm } from '#ui_kit/dialogs/show_confirm.ts';

/** Shows a dialog and waits until it is gone. A flow that is cancelled takes it along. */
export function* show_until_closed(dialog_type: string) {
  const is_closing = (action: { type: string }) =>
    close_dialog.match(action) && action.payload.dialog_type === dialog_type;
  yield* put(show_dialog({ dialog_type }));
  try {
    yield* take(is_closing);
  } finally {
    if (yield* cancelled()) yield* put(close_dialog({ dialog_type }));
  }
}

/** Message ids, and answers with the message ids of their buttons. */
export type Question<A> = {
  title?: string;
  tip: string;
  left?: [text: string, answer: A];
  right: [text: string, answer: A];
};

/** Asks and waits. The answer is nothing when the dialog went away without one. */
export function* ask<A>({ title, tip, left, right }: Question<A>) {
  let given: A | undefined;
  const button = ([text, answer]: [string, A]) => ({
    text,
    // Escape is no consent; where there is only one answer, it is that one.
    is_cancel: answer === false || !left,
    callback() {
      given = answer;
      close_confirm();
    },
  });
  const buttons = { btn_left: left && button(left), btn_right: button(right) };
  yield* put(set_dialog_props({ confirm_dialog_setting: { title, tip, disable_close_btn: true, ...buttons } }));
  yield* show_until_closed('confirm');
  return given;
}
