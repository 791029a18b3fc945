import { app_store } from '#app/store/app_store.ts';
import { LockState } from '../collaboration_terms.ts';
import { editor_parts } from '../editor_parts.ts';

/** Who may change the scripts of an entity, and the id of that user. */
export function get_workspace_lock_state(entity_id: string, state = app_store.get_state()) {
  const holder = state.workspace_lock_state[entity_id]?.user_id;
  if (holder === undefined) return { lock_state: LockState.NoUser, user_id: '' };
  const lock_state = holder === Number(state.userinfo_state.user_id) ? LockState.MySelf : LockState.OtherUser;
  return { lock_state, user_id: String(holder) };
}

/** Whether a co-editor holds the scripts; nobody else may change them then. */
export const is_held_by_other = (entity_id: string, state = app_store.get_state()) =>
  get_workspace_lock_state(entity_id, state).lock_state === LockState.OtherUser;

/** Gives back the scripts that this user holds, so that co-editors can change them. */
export function release_own_lock() {
  const { current_entity } = app_store.get_state().theatre_state;
  if (get_workspace_lock_state(current_entity).lock_state !== LockState.MySelf) return;
  editor_parts.workspace_lock?.release(current_entity);
}

/** Before the workspace goes to another entity: gives back the scripts shown and shows who holds the others. */
export function update_workspace_lock_for(entity_id: string) {
  if (!app_store.get_state().project_state.is_coll_work) return;
  release_own_lock();
  const { user_id } = get_workspace_lock_state(entity_id);
  editor_parts.workspace_panel?.lock_workspace_block(is_held_by_other(entity_id), user_id);
}
