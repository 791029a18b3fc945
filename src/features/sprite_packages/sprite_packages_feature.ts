import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { tpxp_load_sagas } from './tpxp_load_sagas.ts';

export function install_sprite_packages() {
  tpxp_load_sagas();
  dialogs.add({
    confirm_rename: { load: async () => (await import('./confirm_rename_dialog.tsx')).ConfirmRenameDialogComponent },
  });
}
