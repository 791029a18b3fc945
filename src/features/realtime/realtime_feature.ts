import { app_store } from '#app/store/app_store.ts';
import { set_coll_guide_state } from '#app/store/coll_guide_state.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { TuitionMode } from '#features/teaching_modes/switch_mode_dialog_states.ts';
import { FetchErrorCode, LoadError } from '#files/load/load_error.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { CollButton } from './panel/coll_button.tsx';

const load_coll_work = () => import('./coll_work.ts');

async function join_work(id: string, origin: ProjectOrigin, signal: AbortSignal) {
  const coll_work = await unless_aborted(signal, load_coll_work()).catch((error) => {
    throw signal.aborted ? error : new LoadError(FetchErrorCode.NETWORK_ERROR, error);
  });
  return coll_work.join_work(id, origin, signal);
}

export function install_realtime() {
  connect_editor_parts({
    join_work,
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
