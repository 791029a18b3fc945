import { app_store } from '#app/store/app_store.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { existing_scene } from '#document/entities/place.ts';
import { open_document } from '#document/open_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';

/**
 * Shows the scripts of an actor or scene, and the actor's frame on the stage; after all that follows from changes made so
 * far, unless `immediate`. `record_user_state` lets co-editors see where the user is.
 */
export function select_entity_by_id(id: string, record_user_state = false, immediate = false) {
  const select = () => {
    const { scenes, actors } = open_document().theatre;
    // It may have been deleted meanwhile.
    const current_scene = id in actors || id in scenes ? undefined : existing_scene();
    const current_entity = current_scene ?? id;
    if (record_user_state) project_doc_ops.user.set_user_state(CollElementType.Entity, current_entity);
    app_store.dispatch(action_select_entity({ current_entity, current_scene }));
  };
  if (immediate) select();
  else queue_doc_task(select);
}
