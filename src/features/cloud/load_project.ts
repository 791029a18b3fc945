import { app_events } from '#app/events/app_events.ts';
import type { Action } from '#app/store/actions.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_project_info, type ProjectInfo } from '#document/project_info.ts';

/**
 * Dispatches a request to open a project, and tells whether it ended with that project open. A load that fails or is
 * declined leaves the project before it, or opens a new one.
 */
export function load_project(request: Action, is_wanted: (opened: ProjectInfo) => boolean) {
  const before = get_project_info();
  return new Promise<boolean>((resolve) => {
    function end() {
      unsubscribe();
      app_events.off('load_tpx_success', end);
      resolve(get_project_info() !== before && is_wanted(get_project_info()));
    }
    let was_loading = false;
    const unsubscribe = app_store.get_store().subscribe(() => {
      const { is_show } = app_store.get_state().loader_state;
      if (was_loading && !is_show && get_project_info() === before) end();
      was_loading = is_show;
    });
    app_events.on('load_tpx_success', end);
    app_store.dispatch(request);
  });
}
