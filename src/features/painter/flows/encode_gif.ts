import { applyPalette, GIFEncoder, quantize } from 'gifenc';

export type GifRequest = {
  frames: Uint8ClampedArray[];
  width: number;
  height: number;
  /** Milliseconds per frame. */
  delay: number;
};

/** A GIF's pixel is either there or not. */
const MIN_ALPHA = 128;

/** Each frame has its own palette, with one entry kept for transparency so that black stays black. */
export function encodeGif({ frames, width, height, delay }: GifRequest): Uint8Array<ArrayBuffer> {
  const encoder = GIFEncoder();
  for (const rgba of frames) {
    const isOpaque = (pixel: number) => (rgba[pixel * 4 + 3] ?? 0) >= MIN_ALPHA;
    const opaque = new Uint32Array(rgba.buffer).filter((_, pixel) => isOpaque(pixel));
    const colors: number[][] = opaque.length ? quantize(new Uint8Array(opaque.buffer), 255) : [[0, 0, 0]];
    const transparentIndex = colors.length;
    // The library gives similar colours what suits the first of them: the palette's own, or a white area could turn grey.
    const known = colors.flatMap((color) => [...color, 255]);
    const pixels = new Uint8Array(known.length + rgba.length);
    pixels.set(known);
    pixels.set(rgba, known.length);
    const indices = (applyPalette(pixels, colors) as Uint8Array)
      .subarray(colors.length)
      .map((index, pixel) => (isOpaque(pixel) ? index : transparentIndex));
    const palette = [...colors, [0, 0, 0]];
    encoder.writeFrame(indices, width, height, { palette, delay, transparent: true, transparentIndex });
  }
  encoder.finish();
  return encoder.bytes();
}
