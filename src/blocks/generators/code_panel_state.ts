import { create_reducer } from '#app/store/actions.ts';

export const code_panel_state = create_reducer({});
