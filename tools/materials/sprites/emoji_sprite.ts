import type { Artwork, Title } from '../artwork.ts';
import { emoji } from '../drawing/emoji.ts';
import { at, mirror } from '../drawing/shapes.ts';

/** The last entry makes it face right: "mirror", or the degrees to turn it by. */
export type EmojiRow = [emoji: string, title: Title, size: number, facing?: 'mirror' | number];

/** Enlarged before it is measured, so that the box fits closely. */
const ZOOM = 10;

export function emoji_sprite([name, title, size, facing = 0]: EmojiRow): Artwork {
  const drawing = facing === 'mirror' ? at(0, 0, mirror(emoji(name)), ZOOM) : at(0, 0, emoji(name), ZOOM, facing);
  return { title, size, frames: [drawing] };
}
