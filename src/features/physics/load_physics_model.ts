import { get_vorn } from '#runtime/vorn_instance.ts';
import type { CompiledEntity } from '#vorn';
import { physics2_blocks } from './blocks/physics2_blocks.ts';
import { FRESH_BODY } from './functions/block_values.ts';
import type { PhysicsManager } from './physics_manager.ts';

/**
 * Prepares a run for the first set of blocks: where an actor starts physics, all actors of its scene get a body that
 * stands still. A project that uses the second set gets none; those blocks make their own.
 */
export function load_physics_model(physics: PhysicsManager, compiled: CompiledEntity[]) {
  const { has_block_of_types } = get_vorn().get_util().block;
  const scenes = new Set(
    compiled
      .filter((entity) => has_block_of_types(entity, ['self_enable_physics']))
      .flatMap(({ id }) => physics.stage.data.get_internal_actor(id)?.parent_scene ?? []),
  );
  if (scenes.size === 0 || has_block_of_types(compiled, Object.keys(physics2_blocks))) return;
  for (const scene of scenes) {
    const world = physics.create_world(scene.id);
    for (const actor_id of scene.get_actor_ids()) world?.create_body({ ...FRESH_BODY, actor_id, forceable: false });
  }
}
