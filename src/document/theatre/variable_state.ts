import { create_reducer } from '#app/store/actions.ts';

export const variable_state = create_reducer({});
