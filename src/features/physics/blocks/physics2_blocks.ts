import { block_image_field, dial, menu, number, project_menu } from '#blocks/definitions/building/arguments.ts';
import { blocks_of, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { actors, choices, group, option, self_and_actors } from '#blocks/definitions/building/options.ts';
import type { DropdownOption } from '#plyk';
import { amount, boundary, direction, friction, mass, with_or_without_collision } from './shared_arguments.ts';

const head = block_image_field('BLOCK_PHYSICS2_HEAD');

const actors_and_edges = (): DropdownOption[] => [
  group('MENU_ACTOR', actors()),
  group('MENU_EDGE', [
    option('BOUNDARY', '__edge'),
    option('BOUNDARY_LEFT', '__edge_left'),
    option('BOUNDARY_RIGHT', '__edge_right'),
    option('BOUNDARY_TOP', '__edge_top'),
    option('BOUNDARY_BOTTOM', '__edge_bottom'),
  ]),
];

/** The second set: the toolbox's category "Physics". */
export const physics2_blocks = blocks_of('PHYSICS_HUE', {
  physics2_set_gravity: statement('PHYSICS2_SET_GRAVITY', head, amount('value', 10), direction(-90)),
  physics2_set_boundary: statement('PHYSICS2_SET_BOUNDARY', head, boundary),
  physics2_enable_force: statement(
    'PHYSICS2_ENABLE_FORCE',
    head,
    menu('is_enable', choices(['ENABLE_FORCE', 'true'], ['DISABLE_FORCE', 'false'])),
  ),
  physics2_set_actor_as: statement('PHYSICS2_SET_ACTOR_AS', head, with_or_without_collision),
  physics2_forbid_bump_with: statement(
    'PHYSICS2_FORBID_BUMP_WITH',
    head,
    project_menu('sprite', 'actor', actors_and_edges),
    menu('is_bump', choices(['FORBIDDEN_BUMP', 'false'], ['CAN_BUMP', 'true'])),
  ),
  physics2_allow_rotate: statement(
    'PHYSICS2_ALLOW_ROTATE',
    head,
    menu('is_allow', choices(['ALLOW', 'true'], ['DENY', 'false'])),
  ),
  physics2_set_resilience: statement('PHYSICS2_SET_RESILIENCE', head, dial('restitution', 0.9, '0,1')),
  physics2_set_roughness: statement('PHYSICS2_SET_ROUGHNESS', head, friction),
  physics2_set_speed: statement('PHYSICS2_SET_SPEED', head, amount('value', 5), direction(0)),
  physics2_get_property: reporter(
    ['Number', 'String'],
    'PHYSICS2_GET_PROPERTY',
    head,
    project_menu('sprite', 'actor', self_and_actors),
    menu(
      'property',
      choices(
        ['PHYSIC_SPEED', 'speed'],
        ['PHYSIC_SPEED_DIRECTION', 'speed_dir'],
        ['MASS', 'mass'],
        ['PHYSICS2_RESTITUTION', 'restitution'],
        ['PHYSICS2_FRICTION', 'friction'],
        ['FLEXIBILITY', 'flexibility'],
      ),
    ),
  ),
  physics2_set_mass: statement('PHYSICS2_SET_MASS', head, mass),
  physics2_set_texture: statement(
    'PHYSICS2_SET_TEXTURE',
    head,
    menu('texture_type', choices(['HARD_TEXTURE', 'hard'], ['SOFT_TEXTURE', 'soft'])),
  ),
  physics2_set_flexibility: statement('PHYSICS2_SET_FLEXIBILITY', head, dial('value', 50, '1,100,1')),
  physics2_set_force: statement('PHYSICS2_SET_FORCE', head, direction(0), amount('value', 5)),
  physics2_set_force_in_time: statement(
    'PHYSICS2_SET_FORCE_IN_TIME',
    head,
    number('time', 1, '0'),
    direction(0),
    amount('value', 5),
  ),
});
