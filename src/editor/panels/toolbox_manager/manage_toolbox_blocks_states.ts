import { create_reducer } from '#app/store/actions.ts';

export const manage_toolbox_blocks_states = create_reducer({});
