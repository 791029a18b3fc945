import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

export const copy_link = (link: string) =>
  navigator.clipboard
    .writeText(link)
    .then(
      () => app_store.dispatch(show_toast({ content: 'qrcode_share/copy_success', type: 'success' })),
      console.warn,
    );
