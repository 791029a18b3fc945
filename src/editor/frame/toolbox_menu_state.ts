import { create_reducer } from '#app/store/actions.ts';

export const toolbox_menu_state = create_reducer({});
