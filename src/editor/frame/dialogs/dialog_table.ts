import type { ComponentType } from 'react';
import { lazy_part } from '#app/utils/lazy_part.ts';

type DialogComponent = ComponentType<{ type: string }>;

/** The dialog types and where their components are. Each is loaded when it is first shown. */
const dialogs: Record<string, () => Promise<DialogComponent>> = {
  common_input: async () => (await import('./common_input_dialog.tsx')).CommonInputDialogComponent,
};

export type DialogTable = Partial<Record<string, DialogComponent>>;

/** A table that loads every dialog anew, also those that could not be loaded before. */
export const build_dialog_table = (): DialogTable =>
  Object.fromEntries(Object.entries(dialogs).map(([type, load]) => [type, lazy_part(load)]));
