import { create_reducer } from '#app/store/actions.ts';

export const header_state = create_reducer({});
