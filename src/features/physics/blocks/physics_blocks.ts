import { dial, menu, number, project_menu, value } from '#blocks/definitions/building/arguments.ts';
import { blocks_of, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { actors, choices, option } from '#blocks/definitions/building/options.ts';
import { amount, boundary, direction, friction, mass, with_or_without_collision } from './shared_arguments.ts';

const restitution = number('restitution', 0.9, '0,1');

/** The first set. The toolbox offers it no more; it comes with older projects. */
export const physics_blocks = blocks_of('PHYSICS_HUE', {
  self_enable_physics: statement('SELF_ENABLE_PHYSICS'),
  self_disable_physics: statement('SELF_DISABLE_PHYSICS'),
  set_actor_as: statement('SET_ACTOR_AS', with_or_without_collision),
  allow_rotate: statement('ALLOW_ROTATE', menu('allow', choices(['ALLOW', '1'], ['DENY', '0']))),
  set_gravity: statement('SET_GRAVITY', amount('value', 10), direction(-90)),
  set_gravity_by_orientation: statement('SET_GRAVITY_BY_ORIENTATION', amount('value', 10)),
  self_set_boundary: statement('SELF_SET_BOUNDARY', boundary),
  self_set_mass: statement('SELF_SET_MASS', mass),
  self_set_density: statement('SELF_SET_DENSITY', dial('density', 1, '0,10000')),
  self_set_friction: statement('SELF_SET_FRICTION', friction),
  self_set_restitution: statement('SELF_SET_RESTITUTION', { ...restitution, default_shadow: friction.default_shadow }),
  self_texture: statement(
    'SELF_TEXTURE',
    menu('texture_type', choices(['ORIGIN', 'origin'], ['IRON', 'iron'], ['WOOD', 'wood'], ['ELASTIC', 'elastic'])),
  ),
  get_physics_property: reporter(
    ['Number', 'String'],
    'GET_PHYSICS_PROPERTY',
    project_menu('sprite', 'actor', () => [option('SELF', '__self'), ...actors()]),
    menu(
      'attribute',
      choices(
        ['SPEED', 'speed'],
        ['DENSITY', 'density'],
        ['MASS', 'mass'],
        ['FRICTION', 'friction'],
        ['RESTITUTION', 'restitution'],
      ),
    ),
  ),
  set_velocity: statement('SET_VELOCITY', amount('value', 5), direction(0)),
  set_velocity_by_vector: statement('SET_VELOCITY_BY_VECTOR', amount('x_axis', 5), amount('y_axis', 5)),
  set_force: statement('SET_FORCE', amount('value', 5), direction(0)),
  set_force_by_vector: statement('SET_FORCE_BY_VECTOR', amount('x_axis', 5), amount('y_axis', 5)),

  // Older still: they are shown, but have no function.
  self_set_air_friction: statement('SELF_SET_AIR_FRICTION', number('air_friction', 0.01)),
  self_enable_angle_constraint: statement('SELF_ENABLE_ANGLE_CONSTRAINT'),
  self_set_gravity: statement('SELF_SET_GRAVITY', value('x', 'Number'), value('y', 'Number')),
  self_set_static_friction: statement('SELF_SET_STATIC_FRICTION', value('friction', 'Number')),
});
