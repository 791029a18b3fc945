import { app_store } from '#app/store/app_store.ts';
import { open_document } from '../open_document.ts';
import { open_project_signal } from '../project_info.ts';

/** Where something is to go that must be loaded first: taken when the user asks for it. */
export type Place = { project: AbortSignal; scene: string; entity: string };

export function selected_place(): Place {
  const { current_scene, current_entity } = app_store.get_state().theatre_state;
  return { project: open_project_signal(), scene: current_scene, entity: current_entity };
}

/** Whether that project is still open, and still has the actor or scene, if one is named. */
export function is_still_there(project: AbortSignal, owner_id?: string) {
  if (project.aborted) return false;
  const { actors, scenes } = open_document().theatre;
  return owner_id === undefined || owner_id in actors || owner_id in scenes;
}

/** The wanted scene or, when it is gone, the one that is shown: the panels follow the document a moment later. */
export function existing_scene(wanted?: string) {
  const { scenes, scenes_order } = open_document().theatre;
  const { current_scene } = app_store.get_state().theatre_state;
  return [wanted, current_scene, ...scenes_order].find((id) => id !== undefined && id in scenes) ?? '';
}
