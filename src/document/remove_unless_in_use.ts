import type { CollElementType } from './collaboration_terms.ts';
import { editor_parts } from './editor_parts.ts';

/** Removes something of the project; where a co-editor is at work on it, only if the user still wants to. */
export function remove_unless_in_use(
  kind: CollElementType,
  id: string,
  remove: () => void,
  ask?: (remove: () => void) => void,
) {
  const { co_editing, coll_conflict_dialogs } = editor_parts;
  if (co_editing.is_element_used_by_others(id, kind)) coll_conflict_dialogs.warning(remove);
  // A co-editor may take it up during the question.
  else if (ask) ask(() => remove_unless_in_use(kind, id, remove));
  else remove();
}
