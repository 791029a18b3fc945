import type { Texture } from 'pixi.js';
import type { Point, Size } from '#document/project_document.ts';
import { convex_groups } from './convex_groups.ts';
import { convex_hull } from './convex_hull.ts';
import { bounds_points, internal_points, type OpaquePixels, outlines } from './opaque_pixels.ts';
import { image_of, VectorSource } from './vector_source.ts';

/** What can be touched of an image. Points are in its pixels, from the top left. */
export class TextureShape {
  readonly pixels: OpaquePixels;
  private internal?: Point[];
  private bounds?: Point[];
  private groups?: Point[][];
  private convex?: Point[];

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

  /** The few points of the edges that decide how far all of them reach, however the image is turned. */
  get hull() {
    this.convex ??= convex_hull(this.bounds_points);
    return this.convex;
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

/** Of an image with more pixels only so many are read, and each stands for its neighbours. */
const MOST_EXACT = 16_000_000;
const READ_OF_LARGE = 4_000_000;

function read_pixels({ source, frame }: Texture): OpaquePixels | undefined {
  const image = image_of(source);
  const is_readable = [HTMLImageElement, HTMLCanvasElement, ImageBitmap].some((kind) => image instanceof kind);
  if (!is_readable) return undefined;
  const width = Math.max(Math.round(frame.width), 1);
  const height = Math.max(Math.round(frame.height), 1);
  const pixels = width * height;
  const step = pixels > MOST_EXACT ? Math.ceil(Math.sqrt(pixels / READ_OF_LARGE)) : 1;
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(width / step);
  canvas.height = Math.ceil(height / step);
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return undefined;
  const part = [frame.x, frame.y, frame.width, frame.height] as const;
  // Its image may have fewer pixels than its frame, which is all of it.
  if (source instanceof VectorSource) context.drawImage(source.image, 0, 0, width / step, height / step);
  else context.drawImage(image as CanvasImageSource, ...part, 0, 0, width / step, height / step);
  const { data } = context.getImageData(0, 0, canvas.width, canvas.height);
  const mask = new Uint8Array(canvas.width * canvas.height);
  for (let i = 0; i < mask.length; i++) mask[i] = data[i * 4 + 3] as number;
  return { width, height, mask: step === 1 ? mask : enlarged(mask, canvas.width, { width, height }, step) };
}

function enlarged(mask: Uint8Array, columns: number, { width, height }: Size, step: number) {
  const large = new Uint8Array(width * height);
  for (let y = 0; y < height; y++) {
    const start = y * width;
    if (y % step !== 0) large.copyWithin(start, start - width, start);
    else for (let x = 0; x < width; x++) large[start + x] = mask[(y / step) * columns + Math.floor(x / step)] as number;
  }
  return large;
}
