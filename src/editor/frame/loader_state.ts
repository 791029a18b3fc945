import { create_reducer } from '#app/store/actions.ts';

export const loader_state = create_reducer({});
