import type { SavedWork } from '#document/save_request.ts';

type Step = { run?: (work?: SavedWork) => void; on_error?: () => void };

let pending: Step = {};

/** Stores what is to happen after the next save, or after the user has let changes go. It replaces an earlier step. */
export function set_task_func(run: (work?: SavedWork) => void) {
  pending = { run };
}

/** Stores what is to happen when the save before the pending step fails. */
export function set_handle_error(on_error: () => void) {
  pending.on_error = on_error;
}

/** From here on the step belongs to the caller, and nobody else can run, replace or drop it. */
export function take_next_step(): Step {
  const step = pending;
  pending = {};
  return step;
}

export const clear_next_step = () => void take_next_step();
export const run_next_step = (work?: SavedWork) => take_next_step().run?.(work);
export const run_next_step_error = () => take_next_step().on_error?.();
