import { create_reducer } from '#app/store/actions.ts';

export const common_state = create_reducer({});
