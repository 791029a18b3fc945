/** The saved work, as the step that waited for the save is told of it. */
type NextStepInfo = { work_id?: string; preview_url?: string; tpx_url?: string; work_name?: string };

let task: ((info?: NextStepInfo) => void) | undefined;
let on_error: (() => void) | undefined;

/** Stores what is to happen after the next save, or after the user has let changes go. It replaces an earlier step. */
export function set_task_func(step: (info?: NextStepInfo) => void) {
  task = step;
  on_error = undefined;
}

/** Stores what is to happen when the save before the pending step fails. */
export function set_handle_error(handler: () => void) {
  on_error = handler;
}

export function clear_next_step() {
  task = undefined;
  on_error = undefined;
}

export function run_next_step(info?: NextStepInfo) {
  const step = task;
  clear_next_step();
  step?.(info);
}

export function run_next_step_error() {
  const handler = on_error;
  clear_next_step();
  handler?.();
}
