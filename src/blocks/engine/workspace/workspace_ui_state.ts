import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

type WorkspaceUi = { show_user_list: boolean; user_list: string[] };

export const action_set_workspace_user = create_action<Partial<WorkspaceUi>>('workspace/set_workspace_user');

/** The co-editors whom the block workspace names, by their ids. */
export const workspace_ui_state = create_reducer<WorkspaceUi>({ show_user_list: false, user_list: [] }, (on) => {
  on(action_set_workspace_user, assign_state);
});
