import { create_reducer } from '#app/store/actions.ts';

export const theatre_state = create_reducer({});
