import { create_reducer } from '#app/store/actions.ts';

export const context_menu_state = create_reducer({});
