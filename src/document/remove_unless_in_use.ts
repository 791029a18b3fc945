import { get_intl } from '#app/i18n/intl.ts';
import { ask_before_removal } from '#ui_kit/dialogs/ask_before_removal.ts';
import type { CollElementType } from './collaboration_terms.ts';
import { editor_parts } from './editor_parts.ts';

/** Removes something of the project; where a co-editor is at work on it, only if the user still wants to. */
export function remove_unless_in_use(
  kind: CollElementType,
  id: string,
  remove: () => void,
  ask = (remove: () => void) => remove(),
) {
  const { co_editing, coll_conflict_dialogs } = editor_parts;
  if (co_editing?.is_element_used_by_others(id, kind)) coll_conflict_dialogs?.warning(remove);
  else ask(remove);
}

/** For what the user has made, such as a recording or a tune: no library gives it back, and no undo. */
export const ask_to_remove_own = (name: string) => (on_remove: () => void) =>
  ask_before_removal({
    intl_title: get_intl().formatMessage({ id: 'audio/audio_panel/delete_title' }, { name }),
    remove: { text: 'sprites/delete/delete' },
    keep: { text: 'sprites/delete/cancel' },
    on_remove,
  });
