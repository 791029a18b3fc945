import { create_action, create_reducer } from '#app/store/actions.ts';

/** Who edits the scripts of an actor or scene, by its id. */
type WorkspaceLocks = Record<string, { user_id: number; workspace_id: string }>;

export const action_lock_workspace = create_action<WorkspaceLocks>('workspace/lock');
export const action_unlock_workspace = create_action<WorkspaceLocks>('workspace/unlock');

/** Each list that arrives is the complete one. */
export const workspace_lock_state = create_reducer<WorkspaceLocks>({}, (on) => {
  on(action_lock_workspace, (_, locks) => ({ ...locks }));
  on(action_unlock_workspace, (_, locks) => ({ ...locks }));
});

/** Whether a co-editor holds the scripts; nobody else may change them then. */
export const is_held_by_other = (locks: WorkspaceLocks, entity_id: string, own_user_id: string) => {
  const holder = locks[entity_id]?.user_id;
  return holder !== undefined && holder !== Number(own_user_id);
};
