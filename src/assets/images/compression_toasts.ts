import { v4 as new_id } from 'uuid';
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { remove_toast, show_toast, update_toast } from '#app/store/toast_state.ts';

const DONE_TIME = 2000;

export const show_resize_notice = () => app_store.dispatch(show_toast({ content: 'compress/resize_large_img' }));

/** Counts the images of one import, from the moment in which their files are read. */
export function show_compress_progress() {
  const id = new_id();
  app_store.dispatch(show_toast({ id, content: 'compress/compressing_images', type: 'loading', timeout: false }));
  return {
    count(done: number, total: number) {
      const content = `${get_intl().formatMessage({ id: 'compress/compressing_images' })} ${done}/${total}`;
      app_store.dispatch(update_toast({ id, content, disable_intl: true }));
    },
    /** Says so when something was added, else only goes: at once, so that files refused unread show nothing. */
    close(has_added: boolean) {
      if (!has_added) app_store.dispatch(remove_toast(id));
      else {
        const content = 'compress/compress_img_success';
        app_store.dispatch(update_toast({ id, content, disable_intl: false, type: 'success', timeout: DONE_TIME }));
      }
    },
  };
}
