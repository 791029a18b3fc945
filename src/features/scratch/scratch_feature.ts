import { dialogs } from '#ui_kit/dialogs/dialogs.ts';

export function install_scratch() {
  dialogs.add({
    import_scratch: { load: async () => (await import('./import_scratch_dialog.tsx')).ImportScratchDialogComponent },
  });
}
