import { set_task_func } from './next_step_task.ts';
import { is_unsave_tpx } from './saved_mark.ts';
import { add_unsave_hint } from './unsaved_question.ts';

/** The project that is open gives way to another: with changes that nobody has saved the user is asked first. */
export function after_unsaved_question(go_on: () => void) {
  if (!is_unsave_tpx()) return go_on();
  set_task_func(go_on);
  add_unsave_hint();
}
