import { app_store } from '#app/store/app_store.ts';
import { set_dialog_props } from '#app/store/dialog_state.ts';
import { show_until_closed } from '#app/store/show_until_closed.ts';
import { close_confirm } from '#ui_kit/dialogs/show_confirm.ts';

/** Message ids, and answers with the message ids of their buttons. */
export type Question<A> = {
  title?: string;
  tip: string;
  left?: [text: string, answer: A];
  right: [text: string, answer: A];
};

/** Asks and waits. The answer is nothing when the dialog went away without one. */
export async function ask<A>({ title, tip, left, right }: Question<A>, signal?: AbortSignal) {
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
  app_store.dispatch(set_dialog_props({ confirm_dialog_setting: { title, tip, disable_close_btn: true, ...buttons } }));
  await show_until_closed('confirm', signal);
  return given;
}
