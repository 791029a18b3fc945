import { create_reducer } from '#app/store/actions.ts';

export const load_progress_state = create_reducer({});
