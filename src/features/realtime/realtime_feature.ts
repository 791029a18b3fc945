import { call, race, take, takeLatest } from 'typed-redux-saga';
import { run_flows } from '#app/flows/run_flows.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_coll_guide_state } from '#app/store/coll_guide_state.ts';
import { action_set_loader_state } from '#app/store/loader_state.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { FetchErrorCode, LoadError } from '#files/load/load_error.ts';
import { action_set_cancel_resource_state } from '#files/load/load_progress_state.ts';
import { end_failed_load, give_up_load } from '#files/load/open_project.ts';
import { action_open_coll_work } from '#files/load/project_fetch_actions.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { CollButton } from './panel/coll_button.tsx';

const load_coll_work = () => import('./coll_work.ts');

function* open_work({ payload: { id, origin } }: ReturnType<typeof action_open_coll_work>) {
  try {
    const { coll_work } = yield* race({
      coll_work: call(load_coll_work),
      is_cancelled: take(action_set_cancel_resource_state.match),
    });
    if (!coll_work) return void (yield* call(give_up_load, true));
    coll_work.open_coll_work(id, origin);
    const { is_cancelled } = yield* race({
      // The load that follows the join shows the loader again, and can be cancelled by itself.
      has_ended: take(action_set_loader_state.match),
      is_cancelled: take(action_set_cancel_resource_state.match),
    });
    if (!is_cancelled) return;
    coll_work.cancel_join();
    yield* call(give_up_load, true);
  } catch (error) {
    yield* call(end_failed_load, new LoadError(FetchErrorCode.NETWORK_ERROR, error));
  }
}

function* realtime_flows() {
  yield* takeLatest(action_open_coll_work.match, open_work);
}

export function install_realtime() {
  run_flows([realtime_flows]);
  connect_editor_parts({
    replace_shared_doc: async (business_type) => (await load_coll_work()).replace_shared_doc(business_type),
  });
  overlays.add({
    online_users: {
      place: 'header',
      // Known as soon as the connection is there; a running program may keep the document waiting for long.
      is_shown: ({ common_state, project_state }) =>
        Boolean(common_state.ui_cfg?.allow_coll_work) && project_state.online_users.length > 0,
      load: async () => (await import('./panel/coll_online_users.tsx')).CollOnlineUsers,
    },
    coll_button: {
      place: 'header',
      is_shown: ({ common_state, switch_mode_dialog_states }) =>
        Boolean(common_state.ui_cfg?.allow_coll_work) && switch_mode_dialog_states.current_mode !== TuitionMode.TEACHER,
      ready: CollButton,
    },
    coll_guide: {
      place: 'page',
      is_shown: (state) => Boolean(state.coll_guide_state.show_coll_guide),
      load: async () => (await import('./guide/coll_guide.tsx')).CollGuideContainer,
      close: () => app_store.dispatch(set_coll_guide_state({ show_coll_guide: false })),
    },
  });
}
