import type { Texture } from 'pixi.js';
import type { Point } from '#document/project_document.ts';
import { convex_groups } from './convex_groups.ts';
import { convex_hull } from './convex_hull.ts';
import { bounds_points, internal_points, type OpaquePixels, outlines } from './opaque_pixels.ts';
import { image_of } from './vector_source.ts';

export type SamplePoints = 'internal_points' | 'bounds_points';

/** What can be touched of an image. Points are in its pixels, from the top left. */
export class TextureShape {
  readonly pixels: OpaquePixels;
  private internal?: Point[];
  private bounds?: Point[];
  private groups?: Point[][];
  private readonly hulls: Partial<Record<SamplePoints, Point[]>> = {};

  constructor(pixels: OpaquePixels) {
    this.pixels = pixels;
  }

  get internal_points() {
    this.internal ??= internal_points(this.pixels);
    return this.internal;
  }

  get bounds_points() {
    this.bounds ??= bounds_points(this.pixels);
    return this.bounds;
  }

  /** The few sample points that decide how far all of them reach, however the image is turned. */
  hull_of(points: SamplePoints): Point[] {
    const known = this.hulls[points];
    if (known) return known;
    const hull = convex_hull(this[points]);
    this.hulls[points] = hull;
    return hull;
  }

  get convex_groups() {
    this.groups ??= outlines(this.pixels).flatMap(convex_groups);
    return this.groups;
  }
}

// Reading an image back is slow, and blocks ask for its shape in every frame. It goes with its texture.
const shapes = new WeakMap<Texture, TextureShape>();

/** Nothing for a texture without an image that can be read. */
export function shape_of(texture: Texture): TextureShape | undefined {
  const known = shapes.get(texture);
  if (known) return known;
  const pixels = read_pixels(texture);
  if (!pixels) return undefined;
  const shape = new TextureShape(pixels);
  shapes.set(texture, shape);
  return shape;
}

function read_pixels({ source, frame }: Texture): OpaquePixels | undefined {
  const image = image_of(source);
  if (!(image instanceof HTMLImageElement || image instanceof HTMLCanvasElement)) return undefined;
  const canvas = document.createElement('canvas');
  const width = Math.max(Math.round(frame.width), 1);
  const height = Math.max(Math.round(frame.height), 1);
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return undefined;
  context.drawImage(image, frame.x, frame.y, frame.width, frame.height, 0, 0, width, height);
  const { data } = context.getImageData(0, 0, width, height);
  const mask = new Uint8Array(width * height);
  for (let i = 0; i < mask.length; i++) mask[i] = data[i * 4 + 3] as number;
  return { width, height, mask };
}
