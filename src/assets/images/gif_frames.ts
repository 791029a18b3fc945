import { decompressFrame, parseGIF } from 'gifuct-js';

/** How a frame leaves the canvas to the next one. */
const Disposal = { TO_BACKGROUND: 2, TO_PREVIOUS: 3 } as const;

/**
 * The frames of an animation, each in the full size of the GIF and as a viewer shows it: with what earlier frames have
 * left standing. Every frame is handed out in the same memory, so it must be used before the next one is asked for.
 */
export function* get_gif_frames(file: ArrayBuffer) {
  const gif = parseGIF(file);
  const { width, height } = gif.lsd;
  const canvas = new Uint8ClampedArray(width * height * 4);
  for (const block of gif.frames) {
    // Comments and the like stand between the frames.
    if (!('image' in block)) continue;
    const { dims, pixels, colorTable, transparentIndex, disposalType } = decompressFrame(block, gif.gct, false);
    const before = disposalType === Disposal.TO_PREVIOUS ? canvas.slice() : undefined;
    const right = Math.min(dims.left + dims.width, width);
    const bottom = Math.min(dims.top + dims.height, height);
    for (let y = dims.top; y < bottom; y++) {
      for (let x = dims.left; x < right; x++) {
        const index = pixels[(y - dims.top) * dims.width + x - dims.left] ?? -1;
        const color = colorTable[index];
        if (!color || index === transparentIndex) continue;
        const at = (y * width + x) * 4;
        canvas[at] = color[0];
        canvas[at + 1] = color[1];
        canvas[at + 2] = color[2];
        canvas[at + 3] = 255;
      }
    }
    yield { width, height, data: canvas };
    if (before) canvas.set(before);
    if (disposalType === Disposal.TO_BACKGROUND) {
      for (let y = dims.top; y < bottom; y++) canvas.fill(0, (y * width + dims.left) * 4, (y * width + right) * 4);
    }
  }
}
