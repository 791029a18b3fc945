import type { ComponentType } from 'react';
import { lazy_part } from '#app/utils/lazy_part.ts';
import { AddVariableDialogComponent } from '#editor/panels/variables/add_variable_dialog.tsx';
import { CommonInputDialogComponent } from './common_input_dialog.tsx';

type DialogComponent = ComponentType<{ type: string }>;

/** These ask for a name and are there at once: children type while a dialog opens, and no letter may be lost. */
const ready_dialogs: Record<string, DialogComponent> = {
  add_variable: AddVariableDialogComponent,
  common_input: CommonInputDialogComponent,
};

/** The other dialog types and where their components are. Each is loaded when it is first shown. */
const loaded_dialogs: Record<string, () => Promise<DialogComponent>> = {
  edit_list: async () => (await import('#editor/panels/variables/edit_list_dialog.tsx')).EditListDialogComponent,
  open_v3: async () => (await import('#files/dialogs/open_v3_dialog.tsx')).OpenV3DialogComponent,
  restore_history_open_v3: async () =>
    (await import('#files/dialogs/restore_history_open_v3_dialog.tsx')).RestoreHistoryOpenV3Component,
  download_bundler: async () =>
    (await import('#files/dialogs/download_bundler_dialog.tsx')).DownloadBundlerDialogComponent,
};

export const has_dialog = (type: string) => type in ready_dialogs || type in loaded_dialogs;

export type DialogTable = Partial<Record<string, DialogComponent>>;

/** A table that loads every dialog anew, also those that could not be loaded before. */
export const build_dialog_table = (): DialogTable => ({
  ...ready_dialogs,
  ...Object.fromEntries(Object.entries(loaded_dialogs).map(([type, load]) => [type, lazy_part(load)])),
});
