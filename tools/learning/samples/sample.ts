import type { Player } from '../player.ts';
import type { Work } from '../source/work.ts';

/** Names of the library's images. */
export type Banner = { background: string; hero: string; thing: string };

export type Sample = {
  work: Work;
  /** Plays on from the title; what it records is the preview. */
  demo(player: Player): Promise<void>;
  /** The preview is square: the stage's y at its middle. */
  preview_y?: number;
  banner?: Banner;
};
