import { connect_editor_parts } from '#document/editor_parts.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { define_unknown_blocks_of_actor } from './load/unknown_blocks.ts';

export function install_files() {
  connect_editor_parts({ define_unknown_blocks: define_unknown_blocks_of_actor });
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
