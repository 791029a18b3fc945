import { create_reducer } from '#app/store/actions.ts';

export const midi_state_old = create_reducer({});
