import { decompressFrame, parseGIF } from 'gifuct-js';
import { check_pixels } from '#app/images/image_refusal.ts';

type Frame = Parameters<typeof decompressFrame>[0];

/** How a frame leaves the canvas to the next one. */
const TO_BACKGROUND = 2;
/** The second is written by mistake, and browsers know it. */
const TO_PREVIOUS = [3, 4];

/** A minute and a half of a film. Each becomes a costume. */
const MOST_FRAMES = 3000;
/** Of all frames together: more than a minute of a film. */
const MOST_PIXELS = 3_000_000_000;

/** Throws for a GIF whose frames would take minutes. */
function check_frames({ frames, lsd }: ReturnType<typeof parseGIF>) {
  const count = frames.filter((block) => 'image' in block).length;
  check_pixels(lsd);
  if (count > MOST_FRAMES || count * lsd.width * lsd.height > MOST_PIXELS)
    throw new Error('The GIF has too many frames.');
}

/**
 * The frames of an animation, each in the full size of the GIF and as a viewer shows it: with what earlier frames have
 * left standing. Every frame is handed out in the same memory, so it must be used before the next one is asked for.
 */
export function* get_gif_frames(file: ArrayBuffer) {
  const gif = parseGIF(file);
  check_frames(gif);
  const { width, height } = gif.lsd;
  const canvas = new Uint8ClampedArray(width * height * 4);
  let gce: Frame['gce'] | undefined;
  for (const block of gif.frames) {
    // Comments may stand between a frame and what is said of it.
    if ('gce' in block) gce = block.gce;
    if (!('image' in block)) continue;
    const frame = decompressFrame({ ...block, gce } as Frame, gif.gct, false);
    const { dims, pixels, colorTable, transparentIndex, disposalType } = frame;
    gce = undefined;
    const before = TO_PREVIOUS.includes(disposalType) ? canvas.slice() : undefined;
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
    if (disposalType === TO_BACKGROUND) {
      for (let y = dims.top; y < bottom; y++) canvas.fill(0, (y * width + dims.left) * 4, (y * width + right) * 4);
    }
  }
}
