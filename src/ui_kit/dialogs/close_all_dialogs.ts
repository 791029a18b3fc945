import { app_store } from '#app/store/app_store.ts';
import { close_dialog, reset_all_show_dialog } from '#app/store/dialog_state.ts';
import { overlays } from '#ui_kit/overlays.tsx';

/** Closes every dialog, in the order in which they were opened, and the overlays. */
export function close_all_dialogs() {
  for (const dialog_type of app_store.get_state().dialog_state.all_show_dialog)
    app_store.dispatch(close_dialog({ dialog_type }));
  app_store.dispatch(reset_all_show_dialog());
  for (const overlay of overlays.entries.values()) overlay.close?.();
}
