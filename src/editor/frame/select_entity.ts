import { app_store } from '#app/store/app_store.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { go_to_scene } from '#document/entities/scenes.ts';
import { open_document } from '#document/open_document.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

/**
 * Shows the scripts of an actor or scene, and the actor's frame on the stage; after all that follows from changes made so
 * far, unless `immediate`. `record_user_state` lets co-editors see where the user is.
 */
export function select_entity_by_id(id: string, record_user_state = false, immediate = false) {
  const record = (entity_id: string) => {
    if (record_user_state) project_doc_ops.user.set_user_state(CollElementType.Entity, entity_id);
  };
  const select = () => {
    const { scenes, actors, scenes_order } = open_document().theatre;
    const { current_scene, full_screen } = app_store.get_state().theatre_state;
    if (actors[id]) get_stage_facade().show_actor_editor(id);
    else if (scenes[id]) get_stage_facade().hide_editor();
    else {
      // It has been deleted meanwhile.
      const scene_id = scenes[current_scene] ? current_scene : (scenes_order[0] ?? '');
      record(scene_id);
      if (scene_id === current_scene)
        app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: scene_id }));
      else go_to_scene(scene_id);
      return;
    }
    record(id);
    app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: id }));
    if (!full_screen) workspace_panel.select_workspace_by_id(id, { with_loading: true });
  };
  if (immediate) select();
  else queue_doc_task(select);
}
