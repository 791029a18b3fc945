import { editor_parts } from '#document/editor_parts.ts';

/** Removes something of the project; where a co-editor is at work on it, only if the user still wants to. */
export function remove_unless_in_use(kind: string, id: string, remove: () => void) {
  const { co_editing } = editor_parts;
  if (co_editing?.is_element_used_by_others(id, kind)) co_editing.warn_before_removal(remove);
  else remove();
}
