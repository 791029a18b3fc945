import { create_reducer } from '#app/store/actions.ts';

export const project_state = create_reducer({});
