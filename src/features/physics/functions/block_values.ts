// Between what blocks say (degrees, their own scales) and what bodies take.
import { clamp, is_finite, is_number, to_degrees, to_radians } from '#app/utils/numbers.ts';
import { parse_numeric_text } from '#app/utils/texts.ts';
import type { Point } from '#document/project_document.ts';
import { EdgeFlag } from '#stage/actors/edges.ts';
import type { PhysicsBody } from '../engine/physics_body.ts';

/** What a 1 on a block is in the engine: for gravity, speed and force, and for density. */
const VECTOR_UNIT = 10;
const DENSITY_UNIT = 0.1;
const MOST_STRENGTH = 5;
const LARGEST_VALUE = 10_000;

export const SCENE_ERROR = 'use_physics_blocks_in_scene';

/** What the body of an actor starts with. */
export const FRESH_BODY = { collidable: true, density: DENSITY_UNIT, strength: MOST_STRENGTH / 2 };

export const limited = (value: number, most = LARGEST_VALUE) => clamp(value, -most, most);

export const from_axes = (x: number, y: number): Point => ({
  x: VECTOR_UNIT * limited(x),
  y: VECTOR_UNIT * limited(y),
});

/** 0 degrees is to the right, 90 up. */
export function from_direction(value: number, degrees: number): Point {
  const radians = to_radians(degrees);
  return from_axes(limited(value) * Math.cos(radians), limited(value) * Math.sin(radians));
}

const { LEFT, RIGHT, TOP, BOTTOM } = EdgeFlag;
export const ALL_EDGES = [LEFT, RIGHT, TOP, BOTTOM];

/** The walls that each entry of the boundary menu stands for. */
export const boundaries = new Map<unknown, number[]>([
  ['not_bound', []],
  ['all_bounds', ALL_EDGES],
  ['bottom_bound', [BOTTOM]],
  ['left_right_bottom_bounds', [LEFT, RIGHT, BOTTOM]],
]);

type Setter = (body: PhysicsBody, value: unknown) => void;

/** Texts that write out a number count too. */
const numeric =
  (set: (body: PhysicsBody, value: number) => void): Setter =>
  (body, value) => {
    const number = parse_numeric_text(value);
    if (is_finite(number)) set(body, number);
  };

/** A value that makes no sense changes nothing. */
export const set_physics_property = {
  mass(body, value) {
    if (is_number(value) && value > 0) body.set_mass(limited(value));
  },
  density: numeric((body, value) => body.set_material({ density: DENSITY_UNIT * Math.max(value, 0) })),
  friction: numeric((body, value) => body.set_material({ friction: clamp(value, 0, 1) })),
  restitution: numeric((body, value) => body.set_material({ restitution: clamp(value, 0, 1) })),
  flexibility(body, value) {
    if (is_number(value)) body.set_strength(((100 - clamp(value, 1, 100)) / 100) * MOST_STRENGTH);
  },
} satisfies Record<string, Setter>;

/** As a reporter gives it: with two decimals, and 0 for what is unknown. */
export function get_physics_property(body: PhysicsBody | undefined, name: unknown): number {
  if (!body) return 0;
  const { x, y } = body.get_linear_velocity();
  const { density, friction, restitution } = body.get_material();
  const values = new Map<unknown, number>([
    ['speed', Math.hypot(x, y) / VECTOR_UNIT],
    ['speed_dir', to_degrees(Math.atan2(y, x))],
    ['density', density / DENSITY_UNIT],
    ['mass', body.get_mass()],
    ['friction', friction],
    ['restitution', restitution],
    ['flexibility', clamp(100 - Math.round((body.get_strength() / MOST_STRENGTH) * 100), 1, 100)],
  ]);
  return Math.round(100 * (values.get(name) ?? 0)) / 100 || 0;
}
