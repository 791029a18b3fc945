import { create_reducer } from '#app/store/actions.ts';

export const restore_history_open_v3_dialog_state = create_reducer({});
