import { dialogs } from '#ui_kit/dialogs/dialogs.ts';

export function install_materials() {
  dialogs.add({ new_material: { load: async () => (await import('./view/material_dialog.tsx')).MaterialDialog } });
}
