import { call, takeLatest } from 'typed-redux-saga';
import { app_events } from '#app/events/app_events.ts';
import { is_in_iframe } from '#app/url/url_params.ts';
import { export_save } from './export_save.ts';
import { run_next_step, run_next_step_error } from './next_step_task.ts';
import { action_send_save_request } from './save_actions.ts';

/** Who has no account saves to a file of this computer; inside another page there is none to save to. */
function* save_without_account({ payload }: ReturnType<typeof action_send_save_request>) {
  const { is_save_as = false, has_next_step, entry = 'auto' } = payload;
  const is_saved = !is_in_iframe() && (yield* call(export_save, !is_save_as));
  if (!is_saved) run_next_step_error();
  else if (has_next_step) run_next_step();
  app_events.emit(is_saved ? 'save_success' : 'save_error', entry);
}

export function* save_sagas() {
  yield* takeLatest(action_send_save_request.match, save_without_account);
}
