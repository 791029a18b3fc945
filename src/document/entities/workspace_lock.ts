import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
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

/** While a co-editor is at scripts that would go with them, nothing is removed, and the user hears why. */
export function is_removal_refused(entity_ids: string[], content = 'workspace/lock_remove_several_warning') {
  if (!entity_ids.some((id) => is_held_by_other(id))) return false;
  app_store.dispatch(show_toast({ content, type: 'notice' }));
  return true;
}
