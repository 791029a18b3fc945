import { create_reducer } from '#app/store/actions.ts';

type TutorialState = {
  /** A guided project runs: what would lead away from it is disabled. */
  guide_v2: boolean;
};

export const tutorial_state = create_reducer<TutorialState>({ guide_v2: false });
