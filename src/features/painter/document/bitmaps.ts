/**
 * Bitmaps are held by object URLs, so that an undo step names its images instead of containing them.
 * They become data URLs again when a style is written.
 */
import { read_as_data_url } from '#app/utils/read_files.ts';
import { compress_image } from '#assets/images/compress_image.ts';
import { rastersIn } from './item_kinds.ts';

type Bitmap = { image: HTMLImageElement; file: Blob };

const bitmaps = new Map<string, Bitmap>();

export function createContext(width: number, height: number, settings?: CanvasRenderingContext2DSettings) {
  const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d', settings);
  if (!context) throw new Error('There is no canvas to draw on.');
  return context;
}

export const encodeCanvas = (canvas: HTMLCanvasElement, type: 'image/png' | 'image/jpeg' = 'image/png') =>
  new Promise<Blob>((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('The image cannot be encoded.'))), type),
  );

/** The caller revokes the image's URL. */
export async function decodeImage(file: Blob) {
  const image = new Image();
  try {
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = () => reject(new Error('The image cannot be decoded.'));
      image.src = URL.createObjectURL(file);
    });
  } catch (error) {
    URL.revokeObjectURL(image.src);
    throw error;
  }
  return image;
}

/** Takes every type that the browser decodes; all but PNG and JPEG become PNG. What is too large is scaled down. */
export async function loadBitmap(file: Blob, maxSide = Infinity): Promise<HTMLImageElement> {
  const image = await decodeImage(file);
  const { naturalWidth, naturalHeight } = image;
  const scale = Math.min(1, maxSide / Math.max(naturalWidth, naturalHeight));
  if (scale === 1 && /^image\/(png|jpe?g)$/.test(file.type)) {
    bitmaps.set(image.src, { image, file });
    return image;
  }
  const [width, height] = [Math.ceil(naturalWidth * scale), Math.ceil(naturalHeight * scale)];
  const context = createContext(width, height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, 0, 0, width, height);
  URL.revokeObjectURL(image.src);
  return loadBitmap(await encodeCanvas(context.canvas, /jpe?g$/.test(file.type) ? 'image/jpeg' : 'image/png'));
}

/** Has a worker make a new image smaller. A style that is written before it answers takes the image as it is. */
export async function compressImageUrl(url: string) {
  const bitmap = bitmaps.get(url);
  if (!bitmap) return;
  bitmap.file = (await compress_image(bitmap.file, 'background')).image;
}

/** A photo of which something was erased is redrawn for the export, and would be ten times its size. */
const LARGE_DATA_URL = 400_000;

export async function bitmapDataURL(url: string) {
  if (url.startsWith('data:')) {
    if (url.length < LARGE_DATA_URL) return url;
    const drawn = await (await fetch(url)).blob();
    return read_as_data_url((await compress_image(drawn, 'background')).image);
  }
  const bitmap = bitmaps.get(url);
  if (!bitmap) throw new Error('A bitmap of the drawing is gone.');
  return read_as_data_url(bitmap.file);
}

/** Gives rasters that were read from JSON their loaded images, so that they show at once. */
export function restoreBitmaps(item: paper.Item) {
  for (const raster of rastersIn([item])) {
    const bitmap = bitmaps.get(raster.source as string);
    if (bitmap) raster.image = bitmap.image;
  }
}

export function releaseBitmapsExcept(keptItems: paper.Item[]) {
  const kept = new Set(rastersIn(keptItems).map(({ image }) => image));
  for (const [url, { image }] of bitmaps) {
    if (kept.has(image)) continue;
    URL.revokeObjectURL(url);
    bitmaps.delete(url);
  }
}
