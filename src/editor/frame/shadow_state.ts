import { create_reducer } from '#app/store/actions.ts';

export const shadow_state = create_reducer({});
