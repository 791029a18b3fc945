import { dialogs } from '#ui_kit/dialogs/dialogs.ts';

export function install_about() {
  dialogs.add({
    about: { load: async () => (await import('./about_dialog.tsx')).AboutDialogComponent },
    release_notes: { load: async () => (await import('./release_notes_dialog.tsx')).ReleaseNotesDialogComponent },
    device_detect: { load: async () => (await import('./device_detect_dialog.tsx')).DeviceDetectDialogComponent },
  });
}
