import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '../collaboration_terms.ts';
import { editor_parts } from '../editor_parts.ts';
import type { CollUserState, DocExtra } from '../project_document.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { apply_ops, set } from './doc_ops.ts';

/** The signed-in user, when a co-edited document knows them. */
function known_user(): string | undefined {
  const { user_id } = app_store.get_state().userinfo_state;
  return project_doc_adapter.getDoc()?.extra?.user_state[user_id] && user_id;
}

/** What this user has selected and drags, for the eyes of co-editors. Without a connection nothing is written. */
export const user = {
  set_user_state(kind: CollElementType, value: string | CollUserState, sub_kind?: string) {
    const user_id = known_user();
    if (!user_id || !app_store.get_state().project_state.is_coll_work_connected) return;
    const state = typeof value === 'string' ? editor_parts.build_user_state?.(kind, value, sub_kind) : value;
    if (state) apply_ops(set(['extra', 'user_state', user_id], state));
  },

  set_current_drag(what: DocExtra['current_drag']) {
    if (app_store.get_state().project_state.is_coll_work_connected) apply_ops(set(['extra', 'current_drag'], what));
  },
};

/** What can be selected in the panels of the toolbox, by the key of their category. */
const selected_in_panel = {
  sound: CollElementType.Audio,
  midimusic: CollElementType.Midi,
  variable: CollElementType.Variable,
  list: CollElementType.Variable,
  video: CollElementType.Video,
};

/** This user has left a panel of the toolbox: nothing is selected there any more. */
export const clear_panel_user_state = (panel: keyof typeof selected_in_panel) =>
  user.set_user_state(selected_in_panel[panel], '');

function set_own_state(key: CollElementType, value: string) {
  const user_id = known_user();
  if (!user_id || !app_store.get_state().project_state.is_coll_work) return;
  apply_ops(set(['extra', 'user_state', user_id, key], value));
}

/** Where this user is at work. It is kept while the connection is lost. */
export const user_movement_op = {
  user_editing_current_stage_item: set_own_state,

  user_editing_workspace_item(entity_id: string) {
    set_own_state(CollElementType.Workspace, entity_id);
  },
};
