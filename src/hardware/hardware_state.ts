import { create_reducer } from '#app/store/actions.ts';

export const hardware_state = create_reducer({});
