import { type b2Body, b2PolygonShape, type b2World } from '@box2d/core';
import type { Size } from '#document/project_document.ts';
import { EdgeFlag } from '#stage/actors/edges.ts';
import { px_to_m } from './physics_constants.ts';

/** Pixels. Walls go on past the corners, for what is thrown out of the view and comes back. */
const LENGTH = 6000;
const THICKNESS = 200;

/** From the view's centre towards each side, y down. */
const outwards: Record<number, [x: number, y: number]> = {
  [EdgeFlag.LEFT]: [-1, 0],
  [EdgeFlag.RIGHT]: [1, 0],
  [EdgeFlag.TOP]: [0, -1],
  [EdgeFlag.BOTTOM]: [0, 1],
};

/** What a wall goes by among the actors. */
export const wall_id = (edge: number) => `__wall_${edge}`;

/** A solid wall whose inner face is that side of the view. */
export function create_wall(world: b2World, edge: number, { width, height }: Size): b2Body {
  const [x, y] = outwards[edge] as [number, number];
  const position = { x: px_to_m((x * (width + THICKNESS)) / 2), y: px_to_m((y * (height + THICKNESS)) / 2) };
  const wall = world.CreateBody({ position, userData: wall_id(edge) });
  const shape = new b2PolygonShape().SetAsBox(px_to_m(x ? THICKNESS : LENGTH) / 2, px_to_m(y ? THICKNESS : LENGTH) / 2);
  wall.CreateFixture({ shape, restitutionThreshold: Infinity });
  return wall;
}
