import { ask_to_remove_own } from '#ui_kit/dialogs/ask_before_removal.ts';
import { is_named_in_scripts } from './block_data_references.ts';
import type { ReferenceKind } from './entity_reference_fields.ts';

/** Asks first when blocks use a thing, or when it is the user's own work; any other is removed at once. */
export const ask_to_remove =
  (kind: ReferenceKind, { id, name }: { id: string; name: string }, is_own: boolean) =>
  (on_remove: () => void) => {
    const is_used = is_named_in_scripts(kind, id);
    if (is_used || is_own) ask_to_remove_own(name, is_used ? 'sprites/delete/used' : undefined)(on_remove);
    else on_remove();
  };
