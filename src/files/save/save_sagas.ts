import { call, takeLatest } from 'typed-redux-saga';
import { app_events } from '#app/events/app_events.ts';
import { is_in_iframe } from '#app/url/url_params.ts';
import { export_save } from './export_save.ts';
import { run_next_step, run_next_step_error } from './next_step_task.ts';
import { action_send_save_request } from './save_actions.ts';

/** Who has no account saves to a file of this computer. */
function* save_without_account({ payload }: ReturnType<typeof action_send_save_request>) {
  const { is_save_as = false, has_next_step, entry = 'auto' } = payload;
  // A page around the editor waits for a work in the cloud: a file is of no use to it.
  const is_for_outer_page = is_in_iframe() && has_next_step;
  const is_saved = !is_for_outer_page && (yield* call(export_save, !is_save_as));
  if (!is_saved) run_next_step_error();
  else if (has_next_step) run_next_step();
  app_events.emit(is_saved ? 'save_success' : 'save_error', entry);
}

export function* save_sagas() {
  yield* takeLatest(action_send_save_request.match, save_without_account);
}
