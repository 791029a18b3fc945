import { create_reducer } from '#app/store/actions.ts';

export const ai_lab_state = create_reducer({});
