import { create_reducer } from '#app/store/actions.ts';

export const workspace_lock_state = create_reducer({});
