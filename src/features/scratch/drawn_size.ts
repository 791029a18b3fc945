import type { Size } from '#document/project_document.ts';

/** The editor keeps no more of its own images, and the stage shows less. */
const MOST_PIXELS = 4096 ** 2;

/** With how many pixels an image of this size is drawn: a large one with fewer than it has. */
export function drawn_size({ width, height }: Size): Size {
  const scale = Math.min(1, Math.sqrt(MOST_PIXELS / (width * height)));
  return { width: Math.ceil(scale * width), height: Math.ceil(scale * height) };
}
