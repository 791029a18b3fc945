import { generate_preview } from '#document/builders/generate_preview.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';

const FADED = 0.25;

/** A scene as it starts. For an actor, even a hidden one, its scene with the other actors faded. */
export async function render_entity_stage(entity_id: string, scene_id: string) {
  if (entity_id === scene_id) return generate_preview(scene_id);
  const stage = get_stage_facade();
  const actors = get_scene_actor_ids(scene_id).flatMap((id) => stage.get_actor_by_id(id) ?? []);
  const own = stage.get_actor_by_id(entity_id);
  const was_visible = own?.get_visible() ?? true;
  own?.set_visible(true);
  for (const actor of actors) if (actor !== own) actor.set_alpha(FADED);
  const image = await generate_preview(scene_id);
  own?.set_visible(was_visible);
  for (const actor of actors) actor.set_alpha(1);
  stage.core.render();
  return image;
}
