import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

export const RunType = {
  stop: 0,
  /** The whole project runs. */
  global: 1,
  /** One stack of blocks runs, to be looked at. */
  blocks: 2,
} as const;
export type RunType = (typeof RunType)[keyof typeof RunType];

type RunState = {
  run_state: RunType;
  /** The stack that ran by itself has ended. What it has done still shows, until something else is pressed. */
  is_stack_over: boolean;
  is_start_from_current_scene: boolean;
};

export const action_set_run_state = create_action<RunType>('tavlon/run/set_run_state');
export const action_set_stack_over = create_action('tavlon/run/set_stack_over');
export const action_set_current_scene_start = create_action<boolean>('tavlon/run/set_current_scene_start');

const initial: RunState = { run_state: RunType.stop, is_stack_over: false, is_start_from_current_scene: false };

export const run_state = create_reducer(initial, (on) => {
  on(action_set_run_state, (state, run_state) => assign_state(state, { run_state, is_stack_over: false }));
  on(action_set_stack_over, (state) => assign_state(state, { is_stack_over: true }));
  on(action_set_current_scene_start, (state, flag) => assign_state(state, { is_start_from_current_scene: flag }));
});
