import type { StageActor } from '#stage/actors/stage_actor.ts';
import type { StageTarget } from '#stage/objects/stage_target.ts';
import type { StageDataCache } from '#stage/textures/stage_data_cache.ts';
import { domain_error } from './domain_error.ts';

type Stage = { data: StageDataCache };

/** What stands and turns on the stage under that id: a scene does so with its background. */
export const get_background_or_actor = ({ data }: Stage, id: string): StageTarget | undefined =>
  data.get_internal_actor(id) ?? data.get_internal_scene(id)?.background;

/** A scene's own id, or the id of the scene that an actor is in. */
export const get_scene_id_of = ({ data }: Stage, id: string): string | undefined =>
  data.get_internal_actor(id)?.parent_scene.id ?? data.get_internal_scene(id)?.id;

/** For blocks that scenes cannot run. */
export function get_running_actor(
  { data }: Stage,
  entity_id: string,
  error_id = 'use_actor_blocks_in_scene',
): StageActor | undefined {
  const actor = data.get_internal_actor(entity_id);
  if (!actor && data.get_internal_scene(entity_id)) throw domain_error(error_id);
  return actor;
}

/** Ids of the project's records, unlike names and the words that menus hold, have the form of a UUID. */
export const has_uuid = (text: string) => /[a-z\d]{8}(-[a-z\d]{4}){3}-[a-z\d]{12}/i.test(text);
