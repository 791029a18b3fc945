import { hide_request_errors } from '#app/http/http_client.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, show_toast, type ToastPayload } from '#app/store/toast_state.ts';

/** Begins the ids of these notices. */
const FAILURE = 'save_failure/';

/** Tells of something that went wrong with a save. The notice goes when the next one begins. */
export const tell = (notice: ToastPayload) =>
  app_store.dispatch(show_toast({ ...notice, id: FAILURE + notice.content }));

/** The user saves again, to a file or the cloud: what was said of the last failure would be taken for another. */
export function take_back_failure() {
  hide_request_errors();
  for (const { id } of app_store.get_state().toast_state.toasts)
    if (id.startsWith(FAILURE)) app_store.dispatch(hide_toast(id));
}
