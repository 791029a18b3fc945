import copy from 'copy-to-clipboard';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

/**
 * Puts the text into the clipboard, also where plain HTTP leaves `navigator.clipboard` out, and then says `notice`. Gives
 * whether it is there.
 */
export async function copy_text(text: string, notice: string) {
  const is_copied = await copy(text);
  if (is_copied) app_store.dispatch(show_toast({ content: notice, type: 'success' }));
  return is_copied;
}
