import { create_reducer } from '#app/store/actions.ts';

export const restore_history_list_state = create_reducer({});
