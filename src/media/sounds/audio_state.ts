import { create_reducer } from '#app/store/actions.ts';

export const audio_state = create_reducer({});
