import { v4 as new_id } from 'uuid';
import { has_too_many_pixels } from '#app/images/image_refusal.ts';
import { is_audio_file_name, is_image_file_name } from '#app/utils/files.ts';
import { declared_size } from '#app/utils/image_size.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { svg_of_bitmap } from '#app/utils/svg.ts';
import { create_task_queue, type TaskQueue } from '#app/utils/task_queue.ts';
import { record_defaults as defaults } from '#coll';
import type { AudioRecord, Point, Size, StyleRecord } from '#document/project_document.ts';
import { encode_wav } from '#features/sounds/microphone/wav.ts';
import { decode_adpcm } from './adpcm.ts';
import { drawn_size } from './drawn_size.ts';
import type { Sb3Files } from './read_sb3.ts';
import type { Sb3Asset, Sb3Costume } from './sb3_project.ts';
import { STAGE_SCALE, STAGE_SIZE } from './scratch_values.ts';
import { as_in_scratch } from './svg_start.ts';

/** The side of the transparent image that stands in for one without pixels. */
const BLANK_SIZE = 75;

type Bytes = Uint8Array<ArrayBuffer>;

/** An SVG as drawn for our stage, and its own size. One that is very large, or may take long to draw, stays an SVG; one with neither has no pixels. */
export type SvgDrawing = { width: number; height: number; bitmap?: ImageBitmap; svg?: string };
export type DrawSvg = (svg: string) => Promise<SvgDrawing>;

export const file_name_of = ({ assetId, dataFormat }: Sb3Asset) => `${assetId}.${dataFormat}`;

const canvas_context = (width: number, height: number) => {
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('There is no canvas to draw the image on.');
  return context;
};

/** Takes the bitmap away: to draw it would copy each pixel. */
function to_png(bitmap: ImageBitmap) {
  const canvas = new OffscreenCanvas(bitmap.width, bitmap.height);
  canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(bitmap);
  return canvas.convertToBlob();
}

const SVG_TYPE = 'image/svg+xml';
const svg_file = (svg: string) => new Blob([svg], { type: SVG_TYPE });

/** The bitmap in the size that it has on the stage. */
async function to_image(size: Size, bitmap: ImageBitmap) {
  const { width, height } = drawn_size(size);
  const context = canvas_context(width, height);
  context.imageSmoothingEnabled = false;
  context.drawImage(bitmap, 0, 0, width, height);
  const png = await context.canvas.convertToBlob();
  if (width === size.width && height === size.height) return png;
  return svg_file(svg_of_bitmap(await read_as_data_url(png), size));
}

const on_stage = ({ width, height }: Size) => ({ width: STAGE_SCALE * width, height: STAGE_SCALE * height });

/** `scale` leads from the costume's own steps to the stage's, and `origin` is where its centre is counted from. */
type ConvertedImage = Size & { image: Blob; scale: number; origin?: Point };

async function convert_svg(file: Bytes, draw_svg: DrawSvg): Promise<ConvertedImage> {
  const { svg: drawn, origin } = as_in_scratch(new TextDecoder().decode(file));
  const { width, height, bitmap, svg } = await draw_svg(drawn);
  if (svg) return { image: svg_file(svg), width, height, scale: STAGE_SCALE, origin };
  const image = await (bitmap ? to_png(bitmap) : canvas_context(BLANK_SIZE, BLANK_SIZE).canvas.convertToBlob());
  return { image, width, height, scale: STAGE_SCALE, origin };
}

async function convert_bitmap(bytes: Bytes, { bitmapResolution, dataFormat }: Sb3Costume): Promise<ConvertedImage> {
  // Most bitmaps have two pixels for each step of the Scratch stage already.
  const scale = bitmapResolution === 1 ? STAGE_SCALE : 1;
  const file = new Blob([bytes], { type: `image/${dataFormat.toLowerCase()}` });
  const declared = declared_size(bytes);
  if (declared && has_too_many_pixels(declared)) {
    // It is drawn smaller when the project opens.
    const image = scale === 1 ? file : svg_file(svg_of_bitmap(await read_as_data_url(file), on_stage(declared)));
    return { image, ...declared, scale };
  }
  const bitmap = await createImageBitmap(file);
  const { width, height } = bitmap;
  const image = scale === 1 ? file : await to_image(on_stage(bitmap), bitmap);
  bitmap.close();
  return { image, width, height, scale };
}

/** Scratch shows a backdrop where its centre puts it, before white. Here an image grows until it fills the stage. */
async function on_white_stage(image: Blob, centre: Point) {
  const { width, height } = STAGE_SIZE;
  const context = canvas_context(width, height);
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  const bitmap = await createImageBitmap(image);
  context.drawImage(bitmap, width / 2 - centre.x, height / 2 - centre.y);
  bitmap.close();
  // A photo would become ten times as large as a PNG.
  return context.canvas.convertToBlob({ type: image.type.replace('jpg', 'jpeg'), quality: 0.9 });
}

/** Each image waits for the page and for the browser. More at once would only fill the memory. */
const IMAGES_AT_ONCE = 8;

function task_lanes(count: number): TaskQueue {
  const lanes = Array.from({ length: count }, create_task_queue);
  let next = 0;
  return (task) => (lanes[next++ % count] as TaskQueue)(task);
}

/** The records name these as their URLs: the text of all at once would hold up the page that receives it. */
export type ConvertedFiles = Map<string, Blob>;

/** Sprites that are copies of each other share their images, which are converted once. */
export function costume_converter(files: Sb3Files, converted: ConvertedFiles, draw_svg: DrawSvg) {
  const images = new Map<string, Promise<ConvertedImage>>();
  const in_turn = task_lanes(IMAGES_AT_ONCE);

  async function convert_image(costume: Sb3Costume) {
    const file_name = file_name_of(costume);
    const file = files.get(file_name);
    if (!file || !is_image_file_name(file_name)) throw new Error('The archive has no such image.');
    const is_svg = costume.dataFormat.toLowerCase() === 'svg';
    return is_svg ? convert_svg(file, draw_svg) : convert_bitmap(file, costume);
  }

  /** Gives nothing when the file is missing or cannot be decoded. */
  async function convert_costume(costume: Sb3Costume, is_backdrop: boolean): Promise<StyleRecord | undefined> {
    let url = `${file_name_of(costume)} ${costume.bitmapResolution}`;
    const converting = images.get(url) ?? in_turn(() => convert_image(costume));
    images.set(url, converting);
    try {
      const { image, width, height, scale, origin = { x: 0, y: 0 } } = await converting;
      const { name, rotationCenterX = origin.x + width / 2, rotationCenterY = origin.y + height / 2 } = costume;
      const centre = { x: scale * (rotationCenterX - origin.x), y: scale * (rotationCenterY - origin.y) };
      let rotate_center = { x: centre.x - (scale * width) / 2, y: centre.y - (scale * height) / 2 };
      const fills_stage = scale * width === STAGE_SIZE.width && scale * height === STAGE_SIZE.height;
      // The worker cannot draw an SVG.
      const is_drawable = image.type !== SVG_TYPE && !has_too_many_pixels({ width, height });
      if (is_backdrop && is_drawable && (!fills_stage || rotate_center.x || rotate_center.y)) {
        url += ` ${centre.x} ${centre.y}`;
        converted.set(url, await on_white_stage(image, centre));
        rotate_center = { x: 0, y: 0 };
      } else converted.set(url, image);
      return { ...defaults.style(), id: new_id(), name, url, rotate_center };
    } catch (error) {
      console.warn(`The costume ${file_name_of(costume)} is left out`, error);
      return undefined;
    }
  }
  return convert_costume;
}

/** Scratch takes no larger files. */
const MAX_SOUND_BYTES = 10 * 2 ** 20;

/** Gives nothing when the file is missing or too large. */
export function convert_sound(sound: Sb3Asset, files: Sb3Files, converted: ConvertedFiles): AudioRecord | undefined {
  const file_name = file_name_of(sound);
  const file = files.get(file_name);
  if (!file || file.length > MAX_SOUND_BYTES || !is_audio_file_name(file_name)) {
    console.warn(`The sound ${file_name} is left out`);
    return undefined;
  }
  const decoded = decode_adpcm(file.buffer);
  const data = decoded ? encode_wav(decoded) : new Blob([file], { type: `audio/${sound.dataFormat.toLowerCase()}` });
  converted.set(file_name, data);
  return { ...defaults.sound(), id: new_id(), name: sound.name, url: file_name };
}
