import { call, race, take } from 'typed-redux-saga';
import { give_up_load } from './load_failure.ts';
import { action_set_cancel_resource_state } from './load_progress_state.ts';

/** Waits for what a load needs. When the user cancels the load meanwhile it ends here, and the answer is nothing. */
export function* unless_cancelled<T>(work: () => Promise<T>) {
  const { answer, is_cancelled } = yield* race({
    answer: call(work),
    is_cancelled: take(action_set_cancel_resource_state.match),
  });
  if (is_cancelled) yield* give_up_load();
  return answer;
}
