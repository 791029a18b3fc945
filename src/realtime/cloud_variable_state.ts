import { create_reducer } from '#app/store/actions.ts';

export const cloud_variable_state = create_reducer({});
