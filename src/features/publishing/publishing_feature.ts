import { connect_editor_parts } from '#document/editor_parts.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { publish } from './publish.ts';

export function install_publishing() {
  connect_editor_parts({ publish });
  dialogs.add({
    release: { load: async () => (await import('./release/release_dialog.tsx')).ReleaseDialogComponent },
    qrcode: { load: async () => (await import('./share/qr_code_dialog.tsx')).QrCodeDialogComponent },
    convert_to_exe: { load: async () => (await import('./convert/convert_dialog.tsx')).ConvertToExeComponent },
  });
}
