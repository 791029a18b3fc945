import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { get_last_entity } from '#document/theatre/scene_view_cache.ts';

/** Goes to another scene in the editor: to what was selected there last, else its first actor, else the scene. */
export function select_scene_entity(scene_id: string) {
  if (scene_id === app_store.get_state().theatre_state.current_scene) return;
  const ids = [...get_scene_actor_ids(scene_id), scene_id];
  const last = get_last_entity(scene_id);
  // A co-editor may have removed it.
  const current_entity = ids.includes(last) ? last : (ids[0] ?? scene_id);
  app_store.dispatch(action_select_entity({ current_entity, hide_entity_editor: true, current_scene: scene_id }));
  project_doc_ops.user.set_user_state(CollElementType.Entity, current_entity);
}
