import {
  type ConverterTable,
  calls,
  EMPTY_TEXT,
  field,
  input,
  is_chosen,
  quoted,
  quoted_field,
} from '#blocks/generators/converter_table.ts';
import { actor } from '#blocks/generators/project_names.ts';
import { join_args, statement_call } from '#blocks/generators/text_builders.ts';

/** JavaScript writes these calls without a prefix. Values are written as statements too. */
export const physics_call = calls((name, args, read) =>
  read.pick(`${name}(${join_args(args)});\n`, statement_call(name, args)),
);

const number = (name: string, py_default: number) => input(name, EMPTY_TEXT, py_default);
const gravity = [number('value', 10), number('dir', -90)];
const push = [number('value', 5), number('dir', 0)];
const vector = [input('x_axis', 5), input('y_axis', 5)];
const mass = number('mass', 10);
const friction = number('friction', 0.5);
const restitution = number('restitution', 0.9);
const body = quoted(actor('sprite', { '': 'Self', __self: 'Self' }));
const body_type = quoted_field('physics_body_type');
const bound_type = quoted_field('physics_bound_type');
const texture = quoted_field('texture_type');

export const physics_converters: ConverterTable = {
  self_enable_physics: physics_call('enable_physics'),
  self_disable_physics: physics_call('disable_physics'),
  set_actor_as: physics_call('set_actor_as', body_type),
  set_gravity: physics_call('set_gravity', ...gravity),
  set_gravity_by_orientation: physics_call('set_gravity_by_orientation', number('value', 10)),
  set_velocity: physics_call('set_velocity', ...push),
  set_velocity_by_vector: physics_call('set_velocity_by_vector', ...vector),
  set_force: physics_call('set_force', ...push),
  set_force_by_vector: physics_call('set_force_by_vector', ...vector),
  self_set_mass: physics_call('set_mass', mass),
  self_set_density: physics_call('set_density', number('density', 10)),
  self_texture: physics_call('set_texture', texture),
  get_physics_property: physics_call('get_physics_property', body, quoted_field('attribute', '0')),
  self_set_boundary: physics_call('set_boundary', bound_type),
  self_set_friction: physics_call('set_friction', friction),
  self_set_restitution: physics_call('set_restitution', restitution),
  allow_rotate: physics_call('allow_rotate', is_chosen('allow', '1')),

  physics2_enable_force: {
    js: physics_call('physics2_enable_force', field('is_enable')),
    py: physics_call('physics2_enable_force', quoted_field('is_enable')),
  },
  physics2_set_actor_as: physics_call('physics2_set_actor_as', body_type),
  physics2_forbid_bump_with: physics_call(
    (read) => `physics2_${read.field('is_bump') === 'true' ? 'allow' : 'forbid'}_bump_with`,
    quoted(actor('sprite')),
  ),
  physics2_allow_rotate: physics_call('physics2_allow_rotate', is_chosen('is_allow', 'true')),
  physics2_set_gravity: physics_call('physics2_set_gravity', ...gravity),
  physics2_set_boundary: physics_call('physics2_set_boundary', bound_type),
  physics2_set_mass: physics_call('physics2_set_mass', mass),
  physics2_set_resilience: physics_call('physics2_set_resilience', restitution),
  physics2_set_roughness: physics_call('physics2_set_roughness', friction),
  physics2_get_property: physics_call('physics2_get_property', body, quoted_field('property', '0')),
  physics2_set_speed: physics_call('physics2_set_speed', ...push),
  physics2_set_force: physics_call('physics2_set_force', ...push),
  physics2_set_force_in_time: physics_call('physics2_set_force_in_time', number('time', 5), ...push),
  physics2_set_texture: physics_call('physics2_set_texture', texture),
};
