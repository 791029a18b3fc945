import { create_reducer } from '#app/store/actions.ts';

export const coll_guide_dialog_state = create_reducer({});
