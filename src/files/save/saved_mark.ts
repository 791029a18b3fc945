import { md5 } from 'js-md5';
import { app_store } from '#app/store/app_store.ts';
import { has_additions } from '#document/additions.ts';
import { map_values } from '#document/builders/map_values.ts';
import { build_save_snapshot } from '#document/builders/save_snapshot.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';

/** Of the project as it was opened or written last. */
let saved_hash = '';

/** Actors and scenes never change, they are replaced: a digest holds as long as its record is there. */
const digests = new WeakMap<object, string>();

function digest(record: object) {
  const known = digests.get(record) ?? md5(JSON.stringify(record));
  digests.set(record, known);
  return known;
}

/** Two equal digests mean that nothing worth saving has changed. */
export function get_save_hash() {
  const snapshot = build_save_snapshot();
  if (!snapshot) return '';
  const { scenes, actors, videos, ...theatre } = snapshot.theatre;
  // A file of this computer may hold a whole clip.
  const entities = {
    scenes: map_values(scenes, digest),
    actors: map_values(actors, digest),
    videos: map_values(videos, digest),
  };
  return md5(JSON.stringify({ ...snapshot, theatre: { ...theatre, ...entities } }));
}

/** To be told the digest of what was written, once it is written. */
export function set_saved_hash(hash: string) {
  saved_hash = hash;
}

export const has_unsaved_changes = () => project_doc_adapter.getDoc() !== null && get_save_hash() !== saved_hash;

/** For a change that is not the user's: what counted as saved still does. */
export function without_marking(change: () => void) {
  const was_saved = !has_unsaved_changes();
  change();
  if (was_saved) set_saved_hash(get_save_hash());
}

/** Whether closing or replacing the project would lose something. */
export function is_unsave_tpx() {
  if (!app_store.get_state().common_state.ui_cfg?.unsaved_dialog || window.in_acceptance_test) return false;
  return has_unsaved_changes() || has_additions();
}
