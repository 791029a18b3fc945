import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { go_to_scene } from '#document/entities/scenes.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { get_project_info, new_project_info } from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { open_project } from '#files/load/open_project.ts';

/** Whether the open project is this work, as a co-edited one. */
export function is_open(work_id: string) {
  const { project_id, is_coll_work } = get_project_info();
  return project_doc_adapter.getDoc() !== null && is_coll_work && project_id === work_id;
}

/** Opens the work as it was last saved, and tells whether it did. */
export function load_saved_copy(origin: ProjectOrigin) {
  return open_project({ url: origin.info?.project_url ?? '', origin });
}

/**
 * Opens the shared document, and tells whether it did; if it is damaged, the user is offered the work as it was last
 * saved. A user who was in the work stays on their scene and actor.
 */
export async function load_server_doc(doc: ProjectDocument, origin: ProjectOrigin, is_outdated: boolean) {
  // The document has the latest name, and comes before every saved copy.
  const info = new_project_info({ ...origin.info, project_name: undefined, url_index: -1 });
  const was_open = is_open(info.project_id ?? '');
  const { current_scene, current_entity } = app_store.get_state().theatre_state;
  const is_there = await open_project({
    tpx_json: is_outdated ? structuredClone(doc) : doc,
    origin: { ...origin, info, open_as: 'direct_open', is_shared: !is_outdated },
  });
  if (!is_there) return false;
  if (was_open && doc.theatre.scenes[current_scene]) {
    go_to_scene(current_scene);
    editor_parts.select_entity_by_id(current_entity, true);
  }
  return true;
}
