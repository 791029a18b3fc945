import { app_store } from '#app/store/app_store.ts';
import { broadcast_manager } from '#document/broadcasts/broadcast_manager.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { action_add_tpx_entity, action_select_entity } from '#document/theatre/entity_actions.ts';

/** Opens the project that the editor starts with, its first actor selected. */
export function open_sample() {
  const project = get_new_project_tpx();
  project_doc_adapter.createDocFromTPX(project);
  broadcast_manager.load_broadcasts_from_tpx(project);
  const { theatre } = project;
  const [current_scene = ''] = theatre.scenes_order;
  const [current_entity = ''] = Object.keys(theatre.actors);
  app_store.dispatch(action_add_tpx_entity({ ...theatre, current_scene, current_entity: current_scene }));
  app_store.dispatch(action_select_entity({ current_entity, current_scene }));
}
