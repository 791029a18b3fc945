import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

/** Who works with the editor: anybody, a teacher who prepares it for a class, or the class. */
export const TuitionMode = { DEFAULT: 'default', TEACHER: 'teacher', STUDENT: 'student' } as const;
export type TuitionMode = (typeof TuitionMode)[keyof typeof TuitionMode];

type SwitchModeState = { current_mode: TuitionMode };

export const action_switch_mode = create_action<SwitchModeState>('switch_mode/action_switch_mode');

export const switch_mode_dialog_states = create_reducer<SwitchModeState>(
  { current_mode: TuitionMode.DEFAULT },
  (on) => {
    on(action_switch_mode, assign_state);
  },
);
