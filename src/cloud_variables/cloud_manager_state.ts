import { create_reducer } from '#app/store/actions.ts';

export const cloud_manager_state = create_reducer({});
