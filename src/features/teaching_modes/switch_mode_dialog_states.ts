import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';
import { page_storage } from '#app/utils/page_storage.ts';

/** Who works with the editor: anybody, a teacher who prepares it for a class, or the class. */
export const TuitionMode = { DEFAULT: 'default', TEACHER: 'teacher', STUDENT: 'student' } as const;
export type TuitionMode = (typeof TuitionMode)[keyof typeof TuitionMode];

type SwitchModeState = { current_mode: TuitionMode };

const KEPT_MODE = 'tuition_mode';

/** A class stays one when it loads the page again: else that would show all that the teacher has hidden. */
export function keep_mode(mode: TuitionMode) {
  if (mode === TuitionMode.STUDENT) page_storage.set(KEPT_MODE, mode);
  else page_storage.remove(KEPT_MODE);
}

const kept_mode = () =>
  page_storage.get(KEPT_MODE) === TuitionMode.STUDENT ? TuitionMode.STUDENT : TuitionMode.DEFAULT;

export const action_switch_mode = create_action<SwitchModeState>('switch_mode/action_switch_mode');

export const switch_mode_dialog_states = create_reducer<SwitchModeState>({ current_mode: kept_mode() }, (on) => {
  on(action_switch_mode, assign_state);
});
