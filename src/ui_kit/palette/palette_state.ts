import { create_reducer } from '#app/store/actions.ts';

export const palette_state = create_reducer({});
