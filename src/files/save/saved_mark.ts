import { app_store } from '#app/store/app_store.ts';
import { has_additions } from '#document/additions.ts';
import { build_save_snapshot } from '#document/builders/save_snapshot.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { is_deep_equal } from '#plyk';

/** What is worth saving in the project of one moment; nothing while none is open. */
export function get_save_mark() {
  const snapshot = build_save_snapshot();
  if (!snapshot) return undefined;
  const { scenes, actors, videos, ...theatre } = snapshot.theatre;
  // The document's parts never change, they are replaced: the large ones are told apart by a glance. Other parts may change.
  return { large: { scenes, actors, videos }, text: JSON.stringify({ ...snapshot, theatre }) };
}
export type SaveMark = ReturnType<typeof get_save_mark>;

/** Whether nothing worth saving has changed. */
export const is_unchanged_since = (mark: SaveMark) => is_deep_equal(get_save_mark(), mark);

/** Of the project as it was opened or written last. */
let saved_mark: SaveMark;

/** To be told the mark of what was written, once it is written. */
export function set_saved_mark(mark: SaveMark) {
  saved_mark = mark;
}

export const has_unsaved_changes = () => project_doc_adapter.getDoc() !== null && !is_unchanged_since(saved_mark);

/** For a change that is not the user's: what counted as saved still does. */
export function without_marking(change: () => void) {
  const was_saved = !has_unsaved_changes();
  change();
  if (was_saved) set_saved_mark(get_save_mark());
}

/** Whether closing or replacing the project would lose something. */
export function is_unsave_tpx() {
  if (!app_store.get_state().common_state.ui_cfg?.unsaved_dialog || window.in_acceptance_test) return false;
  return has_unsaved_changes() || has_additions();
}

/** The same, once the user has answered: of a shared work the others have what has changed since, and some of it is theirs. */
export const has_more_to_lose = () =>
  is_unsave_tpx() && (has_additions() || !app_store.get_state().project_state.is_coll_work_connected);
