import { create_action, create_reducer } from '#app/store/actions.ts';

/** Who edits the scripts of an actor or scene, by its id. */
type WorkspaceLocks = Record<string, { user_id: number; workspace_id: string }>;

export const action_lock_workspace = create_action<WorkspaceLocks>('workspace/lock');

/** Each list that arrives is the complete one. */
export const workspace_lock_state = create_reducer<WorkspaceLocks>({}, (on) => {
  on(action_lock_workspace, (_, locks) => ({ ...locks }));
});
