import { show_toast } from '#app/store/toast_state.ts';
import { is_desktop_offline_mode } from './desktop/desktop_bridge.ts';
import { app_store } from './store/app_store.ts';
import { show_dialog } from './store/dialog_state.ts';

/** For whatever needs a user. The offline mode has no accounts, and says so. */
export function show_sign_in() {
  if (is_desktop_offline_mode()) app_store.dispatch(show_toast({ content: 'sign_in_dialog/offline' }));
  else app_store.dispatch(show_dialog({ dialog_type: 'sign_in' }));
}
