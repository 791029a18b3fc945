import { create_reducer } from '#app/store/actions.ts';

export const tooltip_state = create_reducer({});
