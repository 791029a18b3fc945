/*
 * Fills the common input dialog with texts, a check and two buttons, then shows it, both through
 * the app store. The setting goes in first, so the dialog has it when it opens. Confirming gives
 * the trimmed name to the broadcast manager and closes; cancelling only closes, and `callback` is
 * not told.
 */
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { check_broadcast_name } from '#document/broadcasts/broadcast_names.ts';
import { current_scene_number } from '#document/broadcasts/current_scene_number.ts';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';

const TEXTS = 'dialogs/new_broadcast_dialog';

/** Asks for a new broadcast name of the current scene; `callback` is told once the project has it. */
export function show_new_broadcast_dialog(callback?: (name: string) => void) {
  const text = (id: string, values?: Record<string, string>) =>
    get_intl().formatMessage({ id: `${TEXTS}/${id}` }, values);
  const close = () => app_store.dispatch(close_dialog({ dialog_type: 'common_input' }));
  app_store.dispatch(
    set_dialog_props({
      common_input_dialog_setting: {
        intl_title: text('title', { scene: `${text('scene')}${current_scene_number()}` }),
        input_props: { placeholder: `${TEXTS}/input_placeholder`, max_length: MAX_NAME_LENGTH, width: '100%' },
        // The broadcasts are fetched at each check, not once when the dialog opens.
        validator: (typed) => check_broadcast_name(typed, broadcast_manager.get()),
        btn_left: { text: `${TEXTS}/cancel`, callback: close },
        btn_right: {
          text: `${TEXTS}/confirm`,
          callback: (typed) => {
            // `callback` is handed on and not called here, and the dialog closes without waiting
            // for it.
            broadcast_manager.add_broadcast(typed.trim(), callback);
            close();
          },
        },
        bottom_tips: `${TEXTS}/bottom_tips`,
      },
    }),
  );
  app_store.dispatch(show_dialog({ dialog_type: 'common_input' }));
}
