import { create_reducer } from '#app/store/actions.ts';

export const error_state = create_reducer({});
