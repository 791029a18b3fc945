import { md5 } from 'js-md5';
import { app_store } from '#app/store/app_store.ts';
import { build_save_snapshot } from '#document/builders/save_snapshot.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';

/** Of the project as it was opened or written last. */
let saved_hash = '';

/** Two equal digests mean that nothing worth saving has changed. */
export const get_save_hash = () => md5(JSON.stringify(build_save_snapshot()) ?? '');

/** To be told the digest of what was written, once it is written. */
export function set_saved_hash(hash: string) {
  saved_hash = hash;
}

/** Whether closing or replacing the project would lose something. */
export function is_unsave_tpx() {
  if (!app_store.get_state().common_state.ui_cfg?.unsaved_dialog || window.in_acceptance_test) return false;
  return project_doc_adapter.getDoc() !== null && get_save_hash() !== saved_hash;
}
