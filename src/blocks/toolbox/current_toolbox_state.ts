import { create_reducer } from '#app/store/actions.ts';

export const current_toolbox_state = create_reducer({});
