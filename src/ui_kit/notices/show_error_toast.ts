import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

/** Shows an error toast with the text of a message id. */
export const show_error_toast = (content: string) => void app_store.dispatch(show_toast({ content, type: 'error' }));
