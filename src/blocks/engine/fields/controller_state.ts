import { create_reducer } from '#app/store/actions.ts';

export const controller_state = create_reducer({});
