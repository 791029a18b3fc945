import type { Task } from 'redux-saga';

let running: Task | undefined;

/** The load that is replacing the open project just now; there is one at most. */
export const running_load = {
  is_on: () => running?.isRunning() ?? false,
  replace_by(task: Task) {
    running = task;
  },
  cancel: () => running?.cancel(),
  end() {
    running = undefined;
  },
};
