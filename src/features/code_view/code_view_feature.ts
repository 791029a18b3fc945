import { app_store } from '#app/store/app_store.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { hide_code_panel } from './code_panel_state.ts';

export function install_code_view() {
  dialogs.add({
    code_convert: { load: async () => (await import('./code_convert_dialog.tsx')).CodeConvertDialogComponent },
  });
  overlays.add({
    code_panel: {
      place: 'side',
      load: async () => (await import('./code_panel.tsx')).load_code_panel(),
      is_shown: ({ code_panel_state }) => code_panel_state.visible,
      close: () => app_store.dispatch(hide_code_panel()),
    },
  });
}
