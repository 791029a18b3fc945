import { create_reducer } from '#app/store/actions.ts';

export const festival_state = create_reducer({});
