import { run_flows } from '#app/flows/run_flows.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { tpxp_load_flows } from './tpxp_load_sagas.ts';

export function install_sprite_packages() {
  run_flows([tpxp_load_flows]);
  dialogs.add({
    confirm_rename: { load: async () => (await import('./confirm_rename_dialog.tsx')).ConfirmRenameDialogComponent },
  });
}
