import { app_store } from '#app/store/app_store.ts';
import { dispatch_escape_keyup } from '#app/utils/elements.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import type { CollElementType } from '../collaboration_terms.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { DocExtra } from '../project_document.ts';

type Dragged = DocExtra['current_drag'];

/** Ends the user's own drag of one of these kinds, before a co-editor's change moves the list under it. */
export function end_local_drag(...kinds: Dragged[]) {
  const dragged = open_document().extra?.current_drag;
  if (dragged && kinds.includes(dragged)) dispatch_escape_keyup();
}

/** Ends the user's drag of an actor or a group when the change is in the scene on the screen. */
export function end_scene_drag(scene_id: string | undefined) {
  if (scene_id === app_store.get_state().theatre_state.current_scene) end_local_drag('group', 'actor');
}

/** Says who removed what the user was on. Nobody knows who it was while the connection was lost. */
export function show_removal_notice(user_id: string | undefined) {
  const co_editor = app_store.get_state().project_state.online_users.find(({ id }) => String(id) === user_id);
  editor_parts.coll_conflict_dialogs.info(co_editor?.nickname ?? user_id);
}

/** True when the user has this element selected in the open toolbox category, and no draft that can still be saved. */
export function is_user_on(categories: string[], selection: CollElementType, id: string): boolean {
  const { extra } = open_document();
  const own_state = extra?.user_state[app_store.get_state().userinfo_state.user_id];
  return !!extra && categories.includes(extra.current_toolbox) && own_state?.[selection] === id && !has_draft();
}
