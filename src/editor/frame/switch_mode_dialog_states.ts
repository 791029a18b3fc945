import { create_reducer } from '#app/store/actions.ts';

export const switch_mode_dialog_states = create_reducer({});
