import type { Sprite } from 'pixi.js';

/** The images and the sound of a video. */
export type Clip = {
  readonly sprite: Sprite;
  /** Goes on from where it stands. */
  play(): void;
  pause(): void;
  rewind(): void;
  destroy(): void;
};

export type ClipListeners = {
  /** It has played to its end, or cannot play on. */
  on_end(): void;
  /** It shows another frame. */
  on_frame(): void;
};
