import { create_action, create_reducer } from '#app/store/actions.ts';
import type { CollUserState } from '#document/project_document.ts';

export type UserStates = Record<string, CollUserState>;

export const action_override_coll_user_states = create_action<UserStates>('ot/coll_ui/override/user_state');

/** What each co-editor has selected, by user id. */
export const coll_ui_conflict_state = create_reducer<UserStates>({}, (on) => {
  on(action_override_coll_user_states, (_, states) => states);
});
