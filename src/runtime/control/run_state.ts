import { create_reducer } from '#app/store/actions.ts';

export const run_state = create_reducer({});
