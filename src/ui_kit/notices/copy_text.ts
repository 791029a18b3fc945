import copy from 'copy-to-clipboard';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

/** Puts the text into the clipboard, also where plain HTTP leaves `navigator.clipboard` out, and then says `notice`. */
export async function copy_text(text: string, notice: string) {
  if (await copy(text)) app_store.dispatch(show_toast({ content: notice, type: 'success' }));
}
