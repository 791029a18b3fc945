/** No camera takes more at once. */
const MOST_OF_ONE = 120_000_000;
/** For all images of a project together. */
const MOST_EMPTY = 1_000_000_000;
/** Photographs have fewer for each byte. */
const PIXELS_PER_BYTE = 100;

/**
 * Throws for an image that is too large to be drawn in time. A few kilobytes can hold hundreds of millions of pixels of
 * one colour, and as many such images as somebody likes: what has no bytes of its own counts for all images together.
 */
export function pixel_allowance() {
  let spare = MOST_EMPTY;
  return (width: number, height: number, bytes: number) => {
    const pixels = width * height;
    const empty = Math.max(0, pixels - PIXELS_PER_BYTE * bytes);
    if (pixels > MOST_OF_ONE || empty > spare) throw new Error('The image has too many pixels.');
    spare -= empty;
  };
}
export type PixelAllowance = ReturnType<typeof pixel_allowance>;
