import { dialogs } from '#ui_kit/dialogs/dialogs.ts';

export function install_files() {
  dialogs.add({
    open_v3: { load: async () => (await import('./dialogs/open_v3_dialog.tsx')).OpenV3DialogComponent },
    restore_history_open_v3: {
      load: async () => (await import('./dialogs/restore_history_open_v3_dialog.tsx')).RestoreHistoryOpenV3Component,
    },
    download_bundler: {
      load: async () => (await import('./dialogs/download_bundler_dialog.tsx')).DownloadBundlerDialogComponent,
    },
  });
}
