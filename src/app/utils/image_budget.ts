/** No camera takes more at once. */
const MOST_OF_ONE = 120_000_000;
/** For all images of a file together. Browsers take about a second for a hundred million. */
const MOST_EMPTY = 500_000_000;
/** Photographs have fewer for each byte. */
const PIXELS_PER_BYTE = 100;
/** A larger image is decoded again and again, because browsers keep no such images: its pixels count for more. */
const LARGE = 12_000_000;
/** A simple shape of an SVG takes about as long as so many. */
const PIXELS_PER_SHAPE = 2000;

/** What a bitmap takes, in pixels of a small one. */
const weight_of = (pixels: number) => pixels * Math.max(1, pixels / LARGE);
/** The same, in simple shapes. */
export const bitmap_cost = (pixels: number) => weight_of(pixels) / PIXELS_PER_SHAPE;

/**
 * Throws for an image that takes too long to draw. A few kilobytes can ask for hundreds of millions of pixels, and as many
 * such images as somebody likes: what has no bytes of its own counts for all images of a file together. `density` is the
 * number of pixels that SVGs are drawn with for each of their own, along a side.
 */
export function image_budget(density = 1) {
  let spare = MOST_EMPTY;
  const spend = (pixels: number, bytes: number) => {
    const empty = Math.max(0, pixels - PIXELS_PER_BYTE * bytes);
    if (empty > spare) throw new Error('The images take too long to draw.');
    spare -= empty;
  };
  return {
    add_bitmap(width: number, height: number, bytes: number) {
      if (width * height > MOST_OF_ONE) throw new Error('The image has too many pixels.');
      spend(weight_of(width * height), bytes);
    },
    add_shapes: (shapes: number, bytes: number) => spend(PIXELS_PER_SHAPE * density ** 2 * shapes, bytes),
  };
}
export type ImageBudget = ReturnType<typeof image_budget>;
