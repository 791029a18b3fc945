import { put, takeLatest } from 'typed-redux-saga';
import { action_set_loader_state, action_show_loader } from '#app/store/loader_state.ts';
import { action_set_load_resource_state } from '#files/load/load_progress_state.ts';

function* show_loader({ payload }: ReturnType<typeof action_show_loader>) {
  if (payload.type === 'loading_project') {
    yield* put(action_set_load_resource_state({ load_resource: 0, loaded_resource: 0, is_cancel: false }));
  }
  yield* put(action_set_loader_state(payload));
}

/** Covers the editor while it is busy; the progress of a project's load starts at 0 each time. */
export function* loader_sagas() {
  yield* takeLatest(action_show_loader.match, show_loader);
}
