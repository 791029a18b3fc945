import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';
import type { PrimaryCourse } from './courses/primary_course_api.ts';
import type { GuideProject } from './guides/guide_projects.ts';

type TutorialState = {
  /** A guided project runs: what would lead away from it is disabled. */
  guide_v2?: GuideProject;
  show_save_tip?: true;
  show_save_success_tip?: true;
  current_course_info?: PrimaryCourse;
  /** True while the video is minimised, false while it shows, absent without one. */
  show_float_btn?: boolean;
  /** The tutorial of the first visit runs. */
  new_player_guide?: true;
  /** The hint at the help button follows the tutorial. */
  should_show_tips?: true;
};

/** A field that is given without a value becomes absent. */
export const set_tutorial_state = create_action<TutorialState>('tutorial/set_tutorial_state');

export const tutorial_state = create_reducer<TutorialState>({}, (on) => on(set_tutorial_state, assign_state));
