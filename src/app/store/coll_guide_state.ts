import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

type CollGuideState = { show_coll_guide?: boolean };

export const set_coll_guide_state = create_action<CollGuideState>('coll/set_coll_guide_state');

/** The steps that show how to work on a project together. */
export const coll_guide_state = create_reducer<CollGuideState>({}, (on) => {
  on(set_coll_guide_state, assign_state);
});
