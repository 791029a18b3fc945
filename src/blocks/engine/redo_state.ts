import { create_reducer } from '#app/store/actions.ts';

export const redo_state = create_reducer({});
