/*
 * Carries out the second set's blocks by turning their arguments into calls on the running actor's
 * body or on the world of its scene. Each handler gets both through ensure_physics2_body, directly
 * or by way of on_body, so no block has to run before another. Scales and limits come from
 * block_values, and arguments that make no sense are mostly dropped without an error. Nothing is
 * remembered here between blocks: settings live in the world and the body.
 */
import { is_finite, is_number } from '#app/utils/numbers.ts';
import { domain_error } from '#runtime/functions/domain_error.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { get_running_actor } from '#runtime/functions/stage_targets.ts';
import { EdgeFlag } from '#stage/actors/edges.ts';
import type { DomainFunction } from '#vorn';
import type { PhysicsBody } from '../engine/physics_body.ts';
import type { PhysicsManager } from '../physics_manager.ts';
import {
  ALL_EDGES,
  boundaries,
  FRESH_BODY,
  from_direction,
  get_physics_property,
  limited,
  SCENE_ERROR,
  set_physics_property,
} from './block_values.ts';

/** The engine moves nothing faster. */
const TOP_SPEED = 12;

const edges = new Map([
  ['__edge', ALL_EDGES],
  ['__edge_left', [EdgeFlag.LEFT]],
  ['__edge_top', [EdgeFlag.TOP]],
  ['__edge_bottom', [EdgeFlag.BOTTOM]],
  ['__edge_right', [EdgeFlag.RIGHT]],
]);

/**
 * A value that is no number counts as 0 instead of cancelling the block, so a timed force still
 * runs for its time, just without pushing.
 */
const force_of = (value: unknown, dir: number) => from_direction(is_number(value) ? value : 0, dir);

/** The second set of blocks. The first of them that an actor runs gives it a body, and its scene a world. */
export function physics2_domain_functions({ stage }: FunctionParts, physics: PhysicsManager): FunctionTable {
  /** Nothing for an actor that has gone, or before the engine has loaded. */
  function ensure_physics2_body(actor_id: string) {
    const scene_id = get_running_actor(stage, actor_id, SCENE_ERROR)?.parent_scene.id;
    if (scene_id === undefined) return undefined;
    const world = physics.get_world(scene_id) ?? physics.create_world(scene_id);
    // Looking up comes first: it brings an existing body up to date with its actor, and the fresh
    // values cannot overwrite what earlier blocks have set.
    const body = world?.get_body(actor_id) ?? world?.create_body({ ...FRESH_BODY, actor_id, forceable: true });
    return world && body && { world, body };
  }

  const on_body =
    (act: (body: PhysicsBody, args: Record<string, unknown>) => void): DomainFunction =>
    (args, _interpreter_id, entity_id) => {
      const body = ensure_physics2_body(entity_id)?.body;
      if (body) act(body, args);
    };

  function require_elastic_body_support() {
    if (!stage.app.is_webgl()) throw domain_error('elastic_body_no_support');
  }

  return {
    physics2_set_gravity({ value, dir }, _interpreter_id, entity_id) {
      if (!is_number(value) || !is_finite(dir)) return;
      ensure_physics2_body(entity_id)?.world.set_gravity(from_direction(value, dir));
    },
    physics2_set_boundary({ physics_bound_type }, _interpreter_id, entity_id) {
      const walls = boundaries.get(physics_bound_type);
      // An empty list is truthy, so 'not_bound' gets through and takes down every wall, while an
      // unknown entry leaves the walls as they are.
      if (walls) ensure_physics2_body(entity_id)?.world.set_edges(walls);
    },
    physics2_enable_force: on_body((body, { is_enable }) => {
      // Flags arrive as the texts 'true' and 'false'; whatever is not exactly 'true' switches the
      // force off. A soft body keeps its setting.
      if (!body.is_elastic()) body.set_forceable(is_enable === 'true');
    }),

    physics2_set_actor_as: on_body((body, { physics_body_type }) => {
      if (!body.is_elastic()) body.set_collidable(physics_body_type === 'attend_physics_world');
    }),
    physics2_forbid_bump_with: on_body((body, { sprite, is_bump }) => {
      // The menu mixes edges with actors: what is not in the table of edges is taken for an
      // actor's id.
      const sides = edges.get(String(sprite));
      if (sides) body.set_collision_with_edges(sides, is_bump === 'true');
      else body.set_collision_with([String(sprite)], is_bump === 'true');
    }),
    physics2_allow_rotate: on_body((body, { is_allow }) => body.set_fixed_rotation(is_allow === 'false')),
    physics2_set_resilience: on_body((body, { restitution }) => set_physics_property.restitution(body, restitution)),
    physics2_set_roughness: on_body((body, { friction }) => set_physics_property.friction(body, friction)),

    physics2_set_speed({ value, dir }, _interpreter_id, entity_id) {
      if (!is_number(value) || !is_finite(dir)) return;
      // Limited before it is split into axes, so the direction survives: 50 at 0 degrees becomes
      // 12, which is 120 metres per second along x.
      ensure_physics2_body(entity_id)?.body.set_linear_velocity(from_direction(limited(value, TOP_SPEED), dir));
    },
    // Even a reading makes a body for the named actor if it has none yet.
    physics2_get_property: ({ sprite, property }, _interpreter_id, entity_id) =>
      get_physics_property(ensure_physics2_body(sprite === '__self' ? entity_id : String(sprite))?.body, property),

    physics2_set_mass: on_body((body, { mass }) => set_physics_property.mass(body, mass)),
    physics2_set_texture: on_body((body, { texture_type }) => {
      // Throws before the texture changes, so the body stays as it was.
      if (texture_type === 'soft') require_elastic_body_support();
      body.set_elastic(texture_type === 'soft');
    }),
    physics2_set_flexibility: on_body((body, { value }) => {
      require_elastic_body_support();
      set_physics_property.flexibility(body, value);
    }),
    physics2_set_force({ value, dir }, _interpreter_id, entity_id) {
      if (is_finite(dir)) ensure_physics2_body(entity_id)?.body.apply_force(force_of(value, dir));
    },
    physics2_set_force_in_time({ time, value, dir }, interpreter_id, entity_id, { runtime_manager }) {
      if (!is_finite(dir) || !is_finite(time) || !Number.isInteger(time)) return;
      const body = ensure_physics2_body(entity_id)?.body;
      if (!body || time <= 0) return;
      // Taken only once a body and a positive time are certain, since the end of the force is what
      // stops the lock.
      const lock = runtime_manager.get_thread_lock(entity_id, interpreter_id);
      body.apply_force_in_time(force_of(value, dir), time, () => lock.stop());
    },
  };
}
