import { create_reducer } from '#app/store/actions.ts';

export const toast_state = create_reducer({});
