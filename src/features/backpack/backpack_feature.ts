import { run_flows } from '#app/flows/run_flows.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { backpack_flows } from './backpack_sagas.ts';

export function install_backpack() {
  run_flows([backpack_flows]);
  dialogs.add({ backpack: { load: async () => (await import('./backpack_dialog.tsx')).BackpackDialogComponent } });
}
