import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#ui_kit/notices/toast_state.ts';

/** A search fails when its code or its worker cannot be fetched. */
export function tell_failure(error: unknown) {
  console.error(error);
  app_store.dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));
}
