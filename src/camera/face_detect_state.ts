import { create_reducer } from '#app/store/actions.ts';

export const face_detect_state = create_reducer({});
