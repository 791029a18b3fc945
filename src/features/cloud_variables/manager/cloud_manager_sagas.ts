/*
 * Answers the dashboard's request actions with HTTP calls and puts the results into the store
 * through further actions. `cloud_manager_sagas` has to run once to register the handlers; after
 * that, callers just dispatch and do not wait. Failures are caught here, so a caller learns of the
 * outcome only through the state or a toast.
 */
import type { ActionCreator } from '#app/store/actions.ts';
import { app_store } from '#app/store/app_store.ts';
import { on_action } from '#app/store/on_action.ts';
import { show_toast } from '#app/store/toast_state.ts';
import * as actions from './cloud_manager_state.ts';
import * as api from './cloud_storage_dashboard_api.ts';

const { dispatch } = app_store;

async function load_work_info(id: string) {
  const info = await api.get_dashboard_work_info(id);
  // One answer feeds two places. If another work has been selected meanwhile, the reducer drops
  // the details, but the list entry below still gets its new number.
  dispatch(actions.action_set_work_info({ id, info }));
  dispatch(actions.action_update_project({ id, n_variables: info.n_variables }));
}

/** The HTTP client has told the user of a failure. */
const serve = <P>(creator: ActionCreator<never, P>, failure: string, work: (payload: P) => Promise<void>) =>
  on_action(creator, (payload) => work(payload).catch((error) => console.warn(`API: ${failure} failed.`, error)));

export function cloud_manager_sagas() {
  serve(actions.fetch_project_info, 'Request project info', load_work_info);
  serve(actions.fetch_summary_info, 'Request summary info', async () => {
    dispatch(actions.action_set_summary_info(await api.get_dashboard_summary()));
  });
  serve(actions.action_delete_private_variables_data, 'Delete private variable data', async (id) => {
    await api.delete_work_private_variables(id);
    // Runs after the deletion, so that the counts are those that remain. A failure in one step
    // skips the ones after it.
    await load_work_info(id);
    const { n_used } = await api.get_capacity_correction();
    // Passes on only `n_used`, so the other totals keep their values.
    dispatch(actions.action_set_summary_info({ n_used }));
  });
  // Stands apart from `serve` because the user gets a toast for success as well as for failure.
  on_action(actions.summary_info_correction, async () => {
    try {
      dispatch(actions.action_set_summary_info(await api.get_capacity_correction()));
      dispatch(show_toast({ content: 'cloud_manager/refresh_success', type: 'success' }));
    } catch {
      dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));
    }
  });
}
