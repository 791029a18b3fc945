import { create_reducer } from '#app/store/actions.ts';

export const tutorial_state = create_reducer({});
