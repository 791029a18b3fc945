import { create_reducer } from '#app/store/actions.ts';

export const workspace_ui_state = create_reducer({});
