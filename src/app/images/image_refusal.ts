/** Why an image that is not broken is left out. */
export type RefusalReason = 'too_slow' | 'no_sandbox' | 'too_large';

const messages: Record<RefusalReason, string> = {
  too_slow: 'The image takes too long to draw.',
  no_sandbox: 'This browser cannot find out how long the image takes.',
  too_large: 'The image has too many pixels.',
};

export class ImageRefusal extends Error {
  readonly reason: RefusalReason;
  constructor(reason: RefusalReason) {
    super(messages[reason]);
    this.reason = reason;
  }
}

export type RefusedImage = { name: string; reason: RefusalReason };

/** No camera takes more at once, and to decode more would take gigabytes: a few kilobytes can ask for that. */
const MOST_PIXELS = 120_000_000;

type Size = { width: number; height: number };

export const has_too_many_pixels = ({ width, height }: Size) => width * height > MOST_PIXELS;

export function check_pixels(size: Size) {
  if (has_too_many_pixels(size)) throw new ImageRefusal('too_large');
}
