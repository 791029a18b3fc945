import { create_reducer } from '#app/store/actions.ts';

export const backpack_state = create_reducer({});
