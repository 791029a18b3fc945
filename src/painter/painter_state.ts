import { create_reducer } from '#app/store/actions.ts';

export const painter_state = create_reducer({});
