import { app_store } from '#app/store/app_store.ts';
import { action_set_loader_state, action_show_loader } from '#app/store/loader_state.ts';
import { on_action } from '#app/store/on_action.ts';
import { action_set_load_resource_state } from './load_progress_state.ts';

/** Covers the editor while it is busy; the progress of a project's load starts at 0 each time. */
export function loader_sagas() {
  on_action(action_show_loader, (loader) => {
    if (loader.type === 'loading_project')
      app_store.dispatch(action_set_load_resource_state({ load_resource: 0, loaded_resource: 0, is_cancel: false }));
    app_store.dispatch(action_set_loader_state(loader));
  });
}
