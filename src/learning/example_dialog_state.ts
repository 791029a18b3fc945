import { create_reducer } from '#app/store/actions.ts';

export const example_dialog_state = create_reducer({});
