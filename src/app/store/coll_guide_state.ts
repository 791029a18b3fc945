import { create_reducer } from '#app/store/actions.ts';

export const coll_guide_state = create_reducer({});
