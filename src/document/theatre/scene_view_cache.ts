const last_entities = new Map<string, string>();
const scene_shots: Record<string, string> = {};

/** Remembers the entity that was selected last in a scene. */
export const set_last_entity = (scene_id: string, entity_id: string) => void last_entities.set(scene_id, entity_id);

export const get_last_entity = (scene_id: string) => last_entities.get(scene_id) ?? '';

/** Forgets one scene's, or all without an id. */
export function forget_last_entity(scene_id?: string) {
  if (scene_id === undefined) last_entities.clear();
  else last_entities.delete(scene_id);
}

/** Takes the object URL of a scene's thumbnail; the one before is released. */
export function set_scene_shot(scene_id: string, url: string) {
  revoke_scene_shot(scene_id);
  scene_shots[scene_id] = url;
}

export const get_scene_shot = (scene_id: string) => scene_shots[scene_id] ?? '';

/** Releases the thumbnail of one scene, or of all without an id. */
export function revoke_scene_shot(scene_id?: string) {
  for (const id of scene_id === undefined ? Object.keys(scene_shots) : [scene_id]) {
    if (scene_shots[id]) URL.revokeObjectURL(scene_shots[id]);
    delete scene_shots[id];
  }
}
