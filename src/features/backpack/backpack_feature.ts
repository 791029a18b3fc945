import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { backpack_flows } from './backpack_flows.ts';

export function install_backpack() {
  backpack_flows();
  dialogs.add({ backpack: { load: async () => (await import('./backpack_dialog.tsx')).BackpackDialogComponent } });
}
