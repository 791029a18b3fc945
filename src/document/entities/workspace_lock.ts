import { app_store } from '#app/store/app_store.ts';
import { LockState } from '../collaboration_terms.ts';
import { editor_parts } from '../editor_parts.ts';

/** Gives back the scripts that this user holds, so that co-editors can change them. */
export function release_own_lock() {
  const { current_entity } = app_store.get_state().theatre_state;
  const lock = editor_parts.workspace_lock;
  if (lock?.get_workspace_lock_state(current_entity).lock_state === LockState.MySelf) lock.release(current_entity);
}

/** Before the workspace goes to another entity: gives back the scripts shown and shows who holds the others. */
export function update_workspace_lock_for(entity_id: string) {
  const lock = editor_parts.workspace_lock;
  if (!lock) return;
  release_own_lock();
  const { lock_state, user_id } = lock.get_workspace_lock_state(entity_id);
  editor_parts.workspace_panel?.lock_workspace_block(lock_state === LockState.OtherUser, user_id);
}
