import { is_finite } from '#app/utils/numbers.ts';
import type { Point } from '#document/project_document.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';
import { get_running_actor } from '#runtime/functions/stage_targets.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import type { DomainFunction } from '#vorn';
import type { PhysicsBody } from '../engine/physics_body.ts';
import type { Material } from '../engine/rigid_body.ts';
import type { PhysicsManager } from '../physics_manager.ts';
import {
  boundaries,
  from_axes,
  from_direction,
  get_physics_property,
  limited,
  SCENE_ERROR,
  set_physics_property,
} from './block_values.ts';
import { follow_tilt } from './tilt_gravity.ts';

type Args = Record<string, unknown>;

const COMMON_MATERIAL: Material = { restitution: 0.5, friction: 0.1, density: 0.1 };
const materials = new Map<unknown, Material>([
  ['elastic', { restitution: 1, friction: 0.1, density: 0.1 }],
  ['iron', { restitution: 0.1, friction: 0.2, density: 0.8 }],
  ['wood', { restitution: 0.2, friction: 0.4, density: 0.08 }],
]);

const by_direction = ({ value, dir }: Args) =>
  is_finite(value) && is_finite(dir) ? from_direction(value, dir) : undefined;
const by_axes = ({ x_axis, y_axis }: Args) =>
  is_finite(x_axis) && is_finite(y_axis) ? from_axes(x_axis, y_axis) : undefined;

/** The first set of blocks. It acts on the bodies that are there: `load_physics_model` makes them as a run starts. */
export function physics_domain_functions({ vorn, stage }: FunctionParts, physics: PhysicsManager): FunctionTable {
  let stop_following_tilt = () => {};
  on_run_end(vorn.get_event_bus(), () => {
    stop_following_tilt();
    physics.destroy_all_worlds();
  });

  const body_of = (actor?: StageActor) => actor && physics.get_world(actor.parent_scene.id)?.get_body(actor.id);
  const running_body = (entity_id: string) => body_of(get_running_actor(stage, entity_id, SCENE_ERROR));

  const on_body =
    (act: (body: PhysicsBody, args: Args) => void): DomainFunction =>
    (args, _interpreter_id, entity_id) => {
      const body = running_body(entity_id);
      if (body) act(body, args);
    };

  const with_vector =
    (method: 'set_linear_velocity' | 'apply_force', read: (args: Args) => Point | undefined): DomainFunction =>
    (args, _interpreter_id, entity_id) => {
      const vector = read(args);
      if (vector) running_body(entity_id)?.[method](vector);
    };

  function set_gravity(gravity: Point) {
    for (const world of physics.get_all_worlds()) world.set_gravity(gravity);
  }

  return {
    self_enable_physics: on_body((body) => {
      body.set_collidable(true);
      body.set_forceable(true);
    }),
    self_disable_physics: on_body((body) => body.set_forceable(false)),
    set_actor_as: on_body((body, { physics_body_type }) => {
      const attends = physics_body_type === 'attend_physics_world';
      body.set_collidable(attends);
      if (!attends) body.set_forceable(false);
    }),
    allow_rotate: on_body((body, { allow }) => body.set_fixed_rotation(allow === '0')),

    set_gravity(args, _interpreter_id, entity_id) {
      stop_following_tilt();
      const gravity = by_direction(args);
      if (gravity && get_running_actor(stage, entity_id, SCENE_ERROR)) set_gravity(gravity);
    },
    set_gravity_by_orientation({ value }) {
      if (!is_finite(value)) return;
      set_gravity({ x: 0, y: 0 });
      stop_following_tilt();
      stop_following_tilt = follow_tilt(limited(value), set_gravity);
    },
    self_set_boundary({ physics_bound_type }, _interpreter_id, entity_id) {
      const edges = boundaries.get(physics_bound_type);
      if (!get_running_actor(stage, entity_id, SCENE_ERROR) || !edges) return;
      for (const world of physics.get_all_worlds()) world.set_edges(edges);
    },

    self_set_mass: on_body((body, { mass }) => set_physics_property.mass(body, mass)),
    self_set_density: on_body((body, { density }) => set_physics_property.density(body, density)),
    self_set_friction: on_body((body, { friction }) => set_physics_property.friction(body, friction)),
    self_set_restitution: on_body((body, { restitution }) => set_physics_property.restitution(body, restitution)),
    self_texture: on_body((body, { texture_type }) =>
      body.set_material(materials.get(texture_type) ?? COMMON_MATERIAL),
    ),
    get_physics_property({ sprite, attribute }, _interpreter_id, entity_id) {
      const actor = stage.data.get_internal_actor(sprite === '__self' ? entity_id : String(sprite));
      return get_physics_property(body_of(actor), attribute);
    },

    set_velocity: with_vector('set_linear_velocity', by_direction),
    set_velocity_by_vector: with_vector('set_linear_velocity', by_axes),
    set_force: with_vector('apply_force', by_direction),
    set_force_by_vector: with_vector('apply_force', by_axes),
  };
}
