import { create_reducer } from '#app/store/actions.ts';

export const ot_user_tooltip_state = create_reducer({});
