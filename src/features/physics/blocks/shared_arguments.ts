import { dial, menu, number } from '#blocks/definitions/building/arguments.ts';
import { choices } from '#blocks/definitions/building/options.ts';

export const amount = (name: string, start: number) => number(name, start, '-10000,10000');

export const direction = (start: number) => dial('dir', start, '-180,180,,true');

export const mass = number('mass', 10, '0,10000');

export const friction = dial('friction', 0.5, '0,1');

export const with_or_without_collision = menu(
  'physics_body_type',
  choices(['ATTEND_PHYSICS_WORLD', 'attend_physics_world'], ['EXIT_PHYSICS_WORLD', 'exit_physics_world']),
);

export const boundary = menu(
  'physics_bound_type',
  choices(
    ['NOT_BOUND', 'not_bound'],
    ['ALL_BOUNDS', 'all_bounds'],
    ['BOTTOM_BOUND', 'bottom_bound'],
    ['LEFT_RIGHT_BOTTOM_BOUNDS', 'left_right_bottom_bounds'],
  ),
);
