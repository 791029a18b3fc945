import { app_store } from '#app/store/app_store.ts';
import { LockState } from '../collaboration_terms.ts';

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
