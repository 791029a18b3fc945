import type { Point } from '#document/project_document.ts';
import { bounds_of, type Placement, to_image, to_stage } from '#stage/actors/placement.ts';
import { is_opaque } from '#stage/textures/opaque_pixels.ts';
import type { TextureShape } from '#stage/textures/texture_shape.ts';
import { PARTICLE_INSET, PARTICLE_RADIUS } from './physics_constants.ts';

/** The distance at which the engine's particles neither push nor pull. */
const STRIDE = 1.5 * PARTICLE_RADIUS;
/** A huge actor gets a wider grid instead of more particles. */
const MOST_GRID_POINTS = 900;
const DIRECTIONS = Array.from({ length: 12 }, (_, i) => ({
  x: Math.cos((i * Math.PI) / 6),
  y: Math.sin((i * Math.PI) / 6),
}));

/**
 * Where the particles of a soft actor go, in pixels from its pivot before it is turned: a ring just inside the
 * costume's outline and a grid within. There are always at least three.
 */
export function generate_position_data(shape: TextureShape | undefined, placement: Placement): Point[] {
  if (!shape) return triangle_around({ x: 0, y: 0 });
  const { pixels } = shape;
  const upright = { ...placement, x: 0, y: 0, rotation: 0 };
  const [place, find] = [to_stage(upright), to_image(upright)];
  const is_inside = (point: Point) => {
    const { x, y } = find(point);
    return is_opaque(pixels, Math.floor(x + pixels.width / 2), Math.floor(y + pixels.height / 2));
  };
  const outline = shape.bounds_points.map(({ x, y }) => place({ x: x - pixels.width / 2, y: y - pixels.height / 2 }));
  const bounds = bounds_of(outline);
  if (!bounds) return triangle_around({ x: 0, y: 0 });
  const { min_x, min_y, max_x, max_y } = bounds;
  const stride = Math.max(STRIDE, Math.sqrt(((max_x - min_x) * (max_y - min_y)) / MOST_GRID_POINTS));

  const points: Point[] = [];
  const add = (point: Point) => {
    if (points.every(({ x, y }) => (x - point.x) ** 2 + (y - point.y) ** 2 >= (0.8 * stride) ** 2)) points.push(point);
  };
  for (const point of outline) add(move_inwards(point, is_inside));
  for (let y = min_y + stride, row = 0; y < max_y - PARTICLE_INSET; y += (stride * Math.sqrt(3)) / 2, row++) {
    for (let x = min_x + stride * (row % 2 ? 0.5 : 1); x < max_x - PARTICLE_INSET; x += stride) {
      if (is_inside({ x, y })) add({ x, y });
    }
  }
  return points.length >= 3 ? points : triangle_around({ x: (min_x + max_x) / 2, y: (min_y + max_y) / 2 });
}

/** Towards where the costume is. On a thin line that is nowhere, and the point stays. */
function move_inwards(point: Point, is_inside: (point: Point) => boolean): Point {
  const inwards = { x: 0, y: 0 };
  for (const { x, y } of DIRECTIONS) {
    if (!is_inside({ x: point.x + x * PARTICLE_INSET, y: point.y + y * PARTICLE_INSET })) continue;
    inwards.x += x;
    inwards.y += y;
  }
  const length = Math.hypot(inwards.x, inwards.y);
  if (length < 1) return point;
  return { x: point.x + (inwards.x / length) * PARTICLE_INSET, y: point.y + (inwards.y / length) * PARTICLE_INSET };
}

const triangle_around = (centre: Point): Point[] =>
  DIRECTIONS.filter((_, i) => i % 4 === 1).map(({ x, y }) => ({
    x: centre.x + x * PARTICLE_INSET,
    y: centre.y + y * PARTICLE_INSET,
  }));
