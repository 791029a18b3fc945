import { all, takeEvery } from 'typed-redux-saga';
import { take_next_step } from '#files/save/next_step_task.ts';
import { action_send_save_cancel_request, action_send_save_request } from '#files/save/save_actions.ts';
import { cancel_save, save_to_cloud } from './save_to_cloud.ts';

async function answer_request({ payload }: ReturnType<typeof action_send_save_request>) {
  const { has_next_step, ...request } = payload;
  const step = has_next_step ? take_next_step() : {};
  const work = await save_to_cloud(request);
  if (work) step.run?.(work);
  else step.on_error?.();
}

/** The way to a save for those who know only the store. */
export function* save_flows() {
  yield* all([
    takeEvery(action_send_save_request.match, answer_request),
    takeEvery(action_send_save_cancel_request.match, cancel_save),
  ]);
}
