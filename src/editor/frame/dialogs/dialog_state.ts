import { create_reducer } from '#app/store/actions.ts';

export const dialog_state = create_reducer({});
