import { type ImageChecks, image_checks } from '../images/image_checks.ts';
import { has_too_many_pixels } from '../images/image_refusal.ts';
import { declared_size } from './image_size.ts';
import { read_as_data_url, read_as_text } from './read_files.ts';

const IMAGE_TYPES = ['image/jpg', 'image/jpeg', 'image/png', 'image/gif', 'image/bmp', 'image/svg+xml'];
const MAX_GIF_SIZE = 10_485_760;
const MAX_IMAGE_SIZE = 5_242_880;

export const is_gif_file = (file: File) => file.type.endsWith('gif');

/** An image of another origin loads only if that origin lets a canvas read it. */
export async function load_image(src: string) {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  const loaded = new Promise((done) => {
    image.onload = done;
  });
  image.src = src;
  await image.decode();
  // An SVG may be decoded before the fonts that it holds: its texts would be in another.
  await loaded;
  return image;
}

/** The file as browsers can show it. Rejects where they cannot. */
async function make_showable(file: File, checks: ImageChecks) {
  const size = declared_size(new Uint8Array(await file.arrayBuffer()));
  if (size && has_too_many_pixels(size)) {
    const { bitmap } = await checks.draw_smaller(await read_as_data_url(file));
    return new File([bitmap], file.name, { type: bitmap.type });
  }
  const text = file.type === 'image/svg+xml' ? await read_as_text(file) : '';
  const { source, shown } = text ? await checks.drawable_svg(text) : { source: text, shown: text };
  const as_file = (svg: string) => (svg === text ? file : new File([svg], file.name, { type: file.type }));
  const url = URL.createObjectURL(as_file(shown));
  try {
    await load_image(url);
    return as_file(source);
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** Keeps the files that are images of an accepted kind and size, and tells why others were left out. */
export async function load_image_files(files: File[]) {
  const checks = image_checks();
  const result = {
    files: [] as File[],
    /** Those that would take too long. */
    refused: checks.refused,
    /** The names of images that no browser can show, and of those of another kind or size. */
    broken: [] as string[],
    unsupported: [] as string[],
    oversize: [] as string[],
  };
  for (const file of files) {
    if (!IMAGE_TYPES.includes(file.type)) result.unsupported.push(file.name);
    else if (file.size > (is_gif_file(file) ? MAX_GIF_SIZE : MAX_IMAGE_SIZE)) result.oversize.push(file.name);
    else {
      try {
        result.files.push(await make_showable(file, checks));
      } catch (error) {
        console.warn(`${file.name} cannot be shown`, error);
        if (!checks.note(file.name, error)) result.broken.push(file.name);
      }
    }
  }
  return result;
}

/** Draws the image again in its own size, as a data URL. The quality (0 to 100) counts for "jpg". */
export async function reencode_image(src: string, quality = 30, format: 'jpg' | 'png' = 'jpg') {
  const image = await load_image(src);
  const canvas = document.createElement('canvas');
  canvas.width = image.naturalWidth;
  canvas.height = image.naturalHeight;
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  context.drawImage(image, 0, 0);
  return format === 'png' ? canvas.toDataURL('image/png') : canvas.toDataURL('image/jpeg', quality / 100);
}
