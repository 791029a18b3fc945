import type { Names } from './catalogue.ts';
import { type Drawing, times } from './drawing/shapes.ts';

/** English, Simplified and Traditional Chinese, divided by "|". The last is left out where it equals the second. */
export type Title = `${string}|${string}`;

/** A sprite or a background before it is written. */
export type Artwork = {
  title: Title;
  frames: Drawing[];
  /** What the frames are called, where they are not just numbered steps of a movement. */
  frame_titles?: Title[];
  /** The longer side on the stage; without it a unit of the drawing is a unit of the stage. */
  size?: number;
  /** Turns around the drawing's origin, not around the middle of what is drawn. */
  pinned?: boolean;
};

export function names_of(title: Title): Names {
  const [en = '', zh = '', tw = zh] = title.split('|');
  return { zh, tw, en };
}

export const still = (title: Title, drawing: Drawing): Artwork => ({ title, frames: [drawing] });

/** A loop: `phase` goes once around, in degrees. */
export const looping = (title: Title, draw: (phase: number) => Drawing, count = 6): Artwork => ({
  title,
  frames: times(count, (i) => draw((360 * i) / count)),
});

/** Frames that a script chooses by name. */
export const states = (title: Title, frames: Record<Title, Drawing>): Artwork => ({
  title,
  frames: Object.values(frames),
  frame_titles: Object.keys(frames) as Title[],
});
