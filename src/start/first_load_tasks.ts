import { offer_release_notes } from '#about/release_notes_marker.ts';
import { init_service_worker } from '#app/offline/offline_cache.ts';
import { init_error_tracker } from '#app/reports/error_tracker.ts';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';

const TIME_TO_SETTLE = 3000;

/** What can wait until the first project is there. */
function run_first_load_tasks() {
  setTimeout(init_service_worker, TIME_TO_SETTLE);
  init_error_tracker().catch((error) => console.log('Errors are not tracked', error));
  Object.assign(window, { ot_adapter: project_doc_adapter });
  offer_release_notes();
}

/** Once: when the loader of the first project goes. */
export function await_first_load() {
  let was_loading = false;
  const stop = app_store.get_store().subscribe(() => {
    const { is_show } = app_store.get_state().loader_state;
    if (was_loading && !is_show) {
      stop();
      run_first_load_tasks();
    }
    was_loading = is_show;
  });
}
