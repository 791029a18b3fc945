import type { Matrix } from 'pixi.js';
import type { Point, Size } from '#document/project_document.ts';

/**
 * How an image lies on the stage. Points of the image count in its pixels from its centre, points of the stage from
 * the view's centre; y grows downwards in both.
 */
export type Placement = Point & {
  /** Clockwise radians. */
  rotation: number;
  /** Negative when mirrored. */
  scale_x: number;
  scale_y: number;
  /** The point of the image that stands at the position and that it turns around. */
  pivot: Point;
};

export type Bounds = { min_x: number; min_y: number; max_x: number; max_y: number };

/** The point turned clockwise around the other one. */
export function turn_around(point: Point, centre: Point, radians: number): Point {
  const [cos, sin] = [Math.cos(radians), Math.sin(radians)];
  const [x, y] = [point.x - centre.x, point.y - centre.y];
  return { x: centre.x + x * cos - y * sin, y: centre.y + x * sin + y * cos };
}

/** Carries points of the image to the stage. */
export function to_stage({ x, y, rotation, scale_x, scale_y, pivot }: Placement): (point: Point) => Point {
  const [cos, sin] = [Math.cos(rotation), Math.sin(rotation)];
  return (point) => {
    const [from_x, from_y] = [(point.x - pivot.x) * scale_x, (point.y - pivot.y) * scale_y];
    return { x: x + from_x * cos - from_y * sin, y: y + from_x * sin + from_y * cos };
  };
}

/** Carries points of the stage to the image. */
export function to_image({ x, y, rotation, scale_x, scale_y, pivot }: Placement): (point: Point) => Point {
  const [cos, sin] = [Math.cos(rotation), Math.sin(rotation)];
  return (point) => {
    const [from_x, from_y] = [point.x - x, point.y - y];
    return {
      x: pivot.x + (from_x * cos + from_y * sin) / scale_x,
      y: pivot.y + (from_y * cos - from_x * sin) / scale_y,
    };
  };
}

/** Nothing without points. */
export function bounds_of(points: Point[]): Bounds | undefined {
  if (!points.length) return undefined;
  const bounds = { min_x: Infinity, min_y: Infinity, max_x: -Infinity, max_y: -Infinity };
  for (const { x, y } of points) {
    bounds.min_x = Math.min(bounds.min_x, x);
    bounds.min_y = Math.min(bounds.min_y, y);
    bounds.max_x = Math.max(bounds.max_x, x);
    bounds.max_y = Math.max(bounds.max_y, y);
  }
  return bounds;
}

export const move_bounds = (bounds: Bounds, { x, y }: Point): Bounds => ({
  min_x: bounds.min_x + x,
  min_y: bounds.min_y + y,
  max_x: bounds.max_x + x,
  max_y: bounds.max_y + y,
});

/** The upright rectangle around an image whose centre and axes the matrix carries to the stage. */
export function image_bounds({ width, height }: Size, { a, b, c, d, tx, ty }: Matrix): Bounds {
  const reach_x = (Math.abs(a) * width + Math.abs(c) * height) / 2;
  const reach_y = (Math.abs(b) * width + Math.abs(d) * height) / 2;
  return { min_x: tx - reach_x, min_y: ty - reach_y, max_x: tx + reach_x, max_y: ty + reach_y };
}
