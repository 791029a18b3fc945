import { create_reducer } from '#app/store/actions.ts';

export const open_v3_dialog_state = create_reducer({});
