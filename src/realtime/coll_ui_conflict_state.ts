import { create_reducer } from '#app/store/actions.ts';

export const coll_ui_conflict_state = create_reducer({});
