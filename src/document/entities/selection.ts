import { app_store } from '#app/store/app_store.ts';
import { is_typing } from '#app/utils/finish_typing.ts';
import { Plyk } from '#plyk';
import { CollElementType } from '../collaboration_terms.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import { get_scene_actor_ids } from './scene_actors.ts';

/** Selects an actor or scene and lets co-editors know. An actor whose scene the user has left stays unselected. */
export function select_entity(entity_id: string) {
  const { current_scene } = app_store.get_state().theatre_state;
  const { actors } = open_document().theatre;
  if (actors[entity_id] && !get_scene_actor_ids(current_scene).includes(entity_id)) return;
  editor_parts.select_entity_by_id(entity_id);
  project_doc_ops.user.set_user_state(CollElementType.Entity, entity_id);
}

/** What was being loaded leaves whoever has begun to type, to drag a block or to play meanwhile alone. */
export const unless_busy = (show: () => void) => {
  if (!is_typing() && !Plyk.mainWorkspace?.gesture.is_dragging_block && !editor_parts.run_control.is_at_work()) show();
};

export const select_added = (entity_id: string) => unless_busy(() => select_entity(entity_id));

/** Before these neighbouring actors go: if one is selected, selects the actor below them, else above, else the scene. */
export function leave_actors(actor_ids: string[], scene_id: string) {
  const { current_entity, current_scene } = app_store.get_state().theatre_state;
  if (!actor_ids.includes(current_entity)) return;
  const all = get_scene_actor_ids(scene_id);
  const below = all[all.indexOf(actor_ids.at(-1) ?? '') + 1];
  const above = all[all.indexOf(actor_ids[0] ?? '') - 1];
  select_entity(below ?? above ?? current_scene);
}
