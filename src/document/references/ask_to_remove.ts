import { ask_to_remove_own } from '#ui_kit/dialogs/ask_before_removal.ts';
import { open_project_signal } from '../project_info.ts';
import { is_named_in_scripts } from './block_data_references.ts';
import type { ReferenceKind } from './entity_reference_fields.ts';

/**
 * Asks first when blocks use a thing, or when it is the user's own work; any other is removed at once. `own_tip` says
 * what goes with one of the user's own.
 */
export const ask_to_remove =
  (kind: ReferenceKind, { id, name }: { id: string; name: string }, is_own: boolean, own_tip?: string) =>
  (remove: () => void) => {
    const project = open_project_signal();
    const is_used = is_named_in_scripts(kind, id);
    if (!is_used && !is_own) return remove();
    const tip = own_tip ?? (is_used ? 'sprites/delete/used' : undefined);
    // A copy of the work, opened during the question, has things of the same ids.
    ask_to_remove_own(name, tip)(() => project.aborted || remove());
  };
