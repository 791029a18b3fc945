import { create_reducer } from '#app/store/actions.ts';

export const userinfo_state = create_reducer({});
