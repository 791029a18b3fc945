/** Reading and writing of images inside a worker. */
import encode_jpeg from '@jsquash/jpeg/encode.js';
import start_oxipng, { optimise } from '@jsquash/oxipng/codec/pkg/squoosh_oxipng.js';
import UPNG from 'upng-js';

type Size = { width: number; height: number };

const JPEG_QUALITY = 85;
const COLORS = 256;
const PNG_EFFORT = 1;

// The search for the best colours starts at grey, from where it takes red and green, or yellow and cyan, for one.
const { multVec: multiply } = UPNG.M4;
UPNG.M4.multVec = (spread: number[], direction: number[]) => {
  const found: number[] = multiply(spread, direction);
  return found.some((part) => Math.abs(part) > 1e-6) ? found : multiply(spread, [0.8, 0.5, 0.3, 0.1]);
};

const get_context = ({ width, height }: Size) => {
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('There is no canvas to draw the image on.');
  return context;
};

/** The pixels of an image in the size that `choose_size` gives it. */
export async function read_pixels(image: Blob, choose_size: (size: Size) => Size = (size) => size) {
  const bitmap = await createImageBitmap(image);
  const { width, height } = choose_size(bitmap);
  const context = get_context({ width, height });
  context.imageSmoothingQuality = 'high';
  context.drawImage(bitmap, 0, 0, width, height);
  const is_resize = width !== bitmap.width || height !== bitmap.height;
  bitmap.close();
  return { pixels: context.getImageData(0, 0, width, height), is_resize };
}

export function has_transparency({ data }: ImageData) {
  for (let at = 3; at < data.length; at += 4) if (data[at] !== 255) return true;
  return false;
}

export const to_jpeg = (pixels: ImageData) => encode_jpeg(pixels, { quality: JPEG_QUALITY, progressive: false });

/** A PNG of few colours. Nobody sees the difference, and it is a quarter of the size. */
export const to_small_png = ({ data, width, height }: ImageData) =>
  squeeze_png(UPNG.encode([data.buffer], width, height, COLORS));

/** The same image in fewer bytes. */
export async function squeeze_png(png: ArrayBuffer) {
  await start_oxipng();
  return optimise(new Uint8Array(png), PNG_EFFORT, false, false).buffer as ArrayBuffer;
}

/** The pixels as they are. */
export function to_png(data: Uint8ClampedArray<ArrayBuffer>, size: Size) {
  const context = get_context(size);
  context.putImageData(new ImageData(data, size.width, size.height), 0, 0);
  return context.canvas.convertToBlob({ type: 'image/png' });
}
