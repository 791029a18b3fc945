import { all, call, put, takeLatest } from 'typed-redux-saga';
import type { Action, ActionCreator } from '#app/store/actions.ts';
import { show_toast } from '#app/store/toast_state.ts';
import * as actions from './cloud_manager_state.ts';
import * as api from './cloud_storage_dashboard_api.ts';

/** Serves the latest action of its type. The HTTP client has told the user of a failure. */
const serve = <P>(creator: ActionCreator<never, P>, failure: string, saga: (payload: P) => Generator) =>
  takeLatest(creator.match, function* ({ payload }: Action<P>) {
    try {
      yield* saga(payload);
    } catch (error) {
      console.warn(`API: ${failure} failed.`, error);
    }
  });

function* load_work_info(id: string) {
  const info = yield* call(api.get_dashboard_work_info, id);
  yield* put(actions.action_set_work_info({ id, info }));
  yield* put(actions.action_update_project({ id, n_variables: info.n_variables }));
}

function* correct_summary() {
  try {
    yield* put(actions.action_set_summary_info(yield* call(api.get_capacity_correction)));
    yield* put(show_toast({ content: 'cloud_manager/refresh_success', type: 'success' }));
  } catch {
    yield* put(show_toast({ content: 'bad_network_notice', type: 'error' }));
  }
}

export function* cloud_manager_sagas() {
  yield* all([
    serve(actions.fetch_projects, 'Request projects', function* ({ page, limit, on_success }) {
      const works = yield* call(api.get_dashboard_works, page, limit);
      for (const work of works) yield* put(actions.action_set_project_list(work));
      on_success(works.length === 0);
    }),
    serve(actions.fetch_project_info, 'Request project info', load_work_info),
    serve(actions.fetch_summary_info, 'Request summary info', function* () {
      yield* put(actions.action_set_summary_info(yield* call(api.get_dashboard_summary)));
    }),
    serve(actions.action_delete_private_variables_data, 'Delete private variable data', function* (id) {
      yield* call(api.delete_work_private_variables, id);
      yield* load_work_info(id);
      const { n_used } = yield* call(api.get_capacity_correction);
      yield* put(actions.action_set_summary_info({ n_used }));
    }),
    takeLatest(actions.summary_info_correction.match, correct_summary),
  ]);
}
