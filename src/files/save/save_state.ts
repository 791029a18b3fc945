import { create_reducer } from '#app/store/actions.ts';

export const save_state = create_reducer({});
