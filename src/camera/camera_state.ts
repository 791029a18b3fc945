import { create_reducer } from '#app/store/actions.ts';

export const camera_state = create_reducer({});
