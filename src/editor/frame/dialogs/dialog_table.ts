import type { ComponentType } from 'react';
import { lazy_part } from '#app/utils/lazy_part.ts';

type DialogComponent = ComponentType<{ type: string }>;

/** The dialog types and where their components are. Each is loaded when it is first shown. */
const dialogs: Record<string, () => Promise<DialogComponent>> = {
  add_variable: async () =>
    (await import('#editor/panels/variables/add_variable_dialog.tsx')).AddVariableDialogComponent,
  edit_list: async () => (await import('#editor/panels/variables/edit_list_dialog.tsx')).EditListDialogComponent,
  common_input: async () => (await import('./common_input_dialog.tsx')).CommonInputDialogComponent,
  open_v3: async () => (await import('#files/dialogs/open_v3_dialog.tsx')).OpenV3DialogComponent,
  restore_history_open_v3: async () =>
    (await import('#files/dialogs/restore_history_open_v3_dialog.tsx')).RestoreHistoryOpenV3Component,
  download_bundler: async () =>
    (await import('#files/dialogs/download_bundler_dialog.tsx')).DownloadBundlerDialogComponent,
};

export const has_dialog = (type: string) => type in dialogs;

export type DialogTable = Partial<Record<string, DialogComponent>>;

/** A table that loads every dialog anew, also those that could not be loaded before. */
export const build_dialog_table = (): DialogTable =>
  Object.fromEntries(Object.entries(dialogs).map(([type, load]) => [type, lazy_part(load)]));
