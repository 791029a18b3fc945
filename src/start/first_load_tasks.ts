import { init_service_worker } from '#app/offline/offline_cache.ts';
import { init_error_tracker } from '#app/reports/error_tracker.ts';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { offer_release_notes } from '#features/about/release_notes_marker.ts';
import { is_tutorial_due, offer_tutorial } from '#features/learning/tutorial/start_tutorial.ts';
import { in_acceptance_test } from './acceptance_test_hooks.ts';

const TIME_TO_SETTLE = 3000;

/** What can wait until the first project is there. */
function run_first_load_tasks(user_is_known: Promise<void>) {
  setTimeout(init_service_worker, TIME_TO_SETTLE);
  init_error_tracker().catch((error) => console.log('Errors are not tracked', error));
  Object.assign(window, { ot_adapter: project_doc_adapter });
  if (!in_acceptance_test() && is_tutorial_due()) void user_is_known.then(offer_tutorial);
  else offer_release_notes();
}

/** Once: when the loader of the first project goes. */
export function await_first_load(user_is_known: Promise<void>) {
  let was_loading = false;
  const stop = app_store.subscribe(() => {
    const { is_show } = app_store.get_state().loader_state;
    if (was_loading && !is_show) {
      stop();
      run_first_load_tasks(user_is_known);
    }
    was_loading = is_show;
  });
}
