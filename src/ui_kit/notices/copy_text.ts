import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

/** Puts the text into the clipboard, and says `notice` when it is there. */
export const copy_text = (text: string, notice: string) =>
  navigator.clipboard
    .writeText(text)
    .then(() => app_store.dispatch(show_toast({ content: notice, type: 'success' })), console.warn);
