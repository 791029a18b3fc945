import { create_reducer } from '#app/store/actions.ts';

export const snackbar_state = create_reducer({});
