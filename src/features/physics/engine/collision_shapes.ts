import { b2CircleShape, b2PolygonShape, type b2Shape } from '@box2d/core';
import type { Point } from '#document/project_document.ts';
import { bounds_of, type Placement, to_stage } from '#stage/actors/placement.ts';
import { signed_area } from '#stage/textures/opaque_pixels.ts';
import type { TextureShape } from '#stage/textures/texture_shape.ts';
import { px_to_m } from './physics_constants.ts';

/** In square metres. The engine throws on slivers. */
const SMALLEST_AREA = 0.005;
/** Half the side of the box that stands in for a costume without an outline. */
const SMALLEST_REACH = px_to_m(1);

type Circle = { centre: Point; radius: number };

/** The engine's shapes for a costume, in metres from the actor's pivot. There is always at least one. */
export function collision_shapes(shape: TextureShape | undefined, placement: Placement): b2Shape[] {
  if (!shape) return [box_around([])];
  const place = to_stage({ ...placement, x: 0, y: 0, rotation: 0 });
  const to_body = ({ x, y }: Point): Point => {
    const point = place({ x: x - shape.pixels.width / 2, y: y - shape.pixels.height / 2 });
    return { x: px_to_m(point.x), y: px_to_m(point.y) };
  };

  // A polygon would bump along where a ball is to roll.
  const scale = Math.abs(placement.scale_x);
  const circle = scale > 0 && scale === Math.abs(placement.scale_y) && fit_circle(shape);
  if (circle) return [new b2CircleShape().Set(to_body(circle.centre), px_to_m(circle.radius * scale))];

  const polygons = shape.convex_groups
    .map((group) => group.map(to_body))
    .filter((corners) => Math.abs(signed_area(corners)) / 2 >= SMALLEST_AREA)
    .map((corners) => new b2PolygonShape().Set(corners));
  return polygons.length > 0 ? polygons : [box_around(shape.bounds_points.map(to_body))];
}

/** The circle that the whole outline keeps to, if there is one. */
function fit_circle({ bounds_points }: TextureShape): Circle | undefined {
  const bounds = bounds_of(bounds_points);
  if (!bounds || bounds_points.length < 12) return undefined;
  const centre = { x: (bounds.min_x + bounds.max_x) / 2, y: (bounds.min_y + bounds.max_y) / 2 };
  const radius = (bounds.max_x - bounds.min_x + bounds.max_y - bounds.min_y) / 4;
  const tolerance = Math.max(1.5, 0.03 * radius);
  const is_round = bounds_points.every(
    ({ x, y }) => Math.abs(Math.hypot(x - centre.x, y - centre.y) - radius) <= tolerance,
  );
  return is_round ? { centre, radius } : undefined;
}

function box_around(points: Point[]): b2Shape {
  const { min_x, min_y, max_x, max_y } = bounds_of(points) ?? { min_x: 0, min_y: 0, max_x: 0, max_y: 0 };
  const reach = (size: number) => Math.max(size / 2, SMALLEST_REACH);
  const centre = { x: (min_x + max_x) / 2, y: (min_y + max_y) / 2 };
  return new b2PolygonShape().SetAsBox(reach(max_x - min_x), reach(max_y - min_y), centre);
}
