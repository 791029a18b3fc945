import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '../collaboration_terms.ts';
import type { CollUserState, DocExtra } from '../project_document.ts';
import { project_doc_adapter } from '../store/project_doc_store.ts';
import { apply_ops, set } from './doc_ops.ts';
import { build_user_state, default_user_state } from './user_states.ts';

/** The signed-in user, when a co-edited document knows them. */
function known_user(): string | undefined {
  const { user_id } = app_store.get_state().userinfo_state;
  return project_doc_adapter.getDoc()?.extra?.user_state[user_id] && user_id;
}

const get_my_user_state = (): CollUserState =>
  project_doc_adapter.getDoc()?.extra?.user_state[app_store.get_state().userinfo_state.user_id] ?? default_user_state;

/** Makes this user known to co-editors, on the scene and actor that are selected. */
export function publish_presence() {
  const { userinfo_state, theatre_state } = app_store.get_state();
  const { current_scene, current_entity } = theatre_state;
  const state = { ...default_user_state, current_scene, current_entity };
  if (userinfo_state.user_id) apply_ops(set(['extra', 'user_state', userinfo_state.user_id], state));
}

/** What this user has selected and drags, for the eyes of co-editors. Without a connection nothing is written. */
export const user = {
  /** With a text, the user has picked that element; a record replaces theirs. */
  set_user_state(kind: CollElementType, value: string | CollUserState) {
    const user_id = known_user();
    if (!user_id || !app_store.get_state().project_state.is_coll_work_connected) return;
    const before = get_my_user_state();
    const state = typeof value === 'string' ? build_user_state(before, kind, value) : value;
    if (Object.entries(state).some(([key, id]) => before[key] !== id))
      apply_ops(set(['extra', 'user_state', user_id], state));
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
  if (get_my_user_state()[key] !== value) apply_ops(set(['extra', 'user_state', user_id, key], value));
}

/** Where this user is at work. It is kept while the connection is lost. */
export const user_movement_op = {
  user_editing_current_stage_item: set_own_state,
};
