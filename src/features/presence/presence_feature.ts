import { app_store, type RootState } from '#app/store/app_store.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { co_editor_effects } from './co_editor_effects.ts';
import { coll_conflict_dialogs } from './coll_conflict_dialogs.ts';
import { is_element_used_by_others } from './coll_conflict_map.ts';
import { hide_ot_users_tooltip, update_ot_users_tooltip } from './ot_user_tooltip_state.ts';
import { set_op_stage_state } from './stage_marks.ts';

const is_shown = (state: RootState) => state.project_state.is_coll_work_connected;

/** Shows where co-editors are. It stands apart from `realtime`, so that every panel may import it. */
export function install_presence() {
  project_doc_adapter.registerEffects(co_editor_effects, 'co_editors');
  connect_editor_parts({
    coll_conflict_dialogs,
    co_editing: {
      is_element_used_by_others,
      set_op_stage_state,
      update_ot_users_tooltip: (tooltip) => app_store.dispatch(update_ot_users_tooltip(tooltip)),
      hide_ot_users_tooltip: () => app_store.dispatch(hide_ot_users_tooltip()),
    },
  });
  // Tools beside the page call it.
  Object.assign(globalThis, { set_op_stage_state });
  overlays.add({
    lock_holder: {
      place: 'workspace',
      is_shown,
      load: async () => (await import('./workspace_user_list.tsx')).WorkspaceUserList,
    },
    users_tooltip: {
      place: 'page',
      is_shown,
      load: async () => (await import('./ot_users_tooltip.tsx')).OtUsersTooltip,
    },
  });
}
