import { create_reducer } from '#app/store/actions.ts';

export const toolbox_state = create_reducer({});
