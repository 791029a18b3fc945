import { v4 as new_id } from 'uuid';
import { is_audio_file_name, is_image_file_name } from '#app/utils/files.ts';
import { load_image } from '#app/utils/images.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { drawable_svg } from '#app/utils/svg.ts';
import type { AudioRecord, StyleRecord } from '#document/project_document.ts';
import { encode_wav } from '#features/sounds/microphone/wav.ts';
import * as defaults from '#files/load/record_defaults.ts';
import { decode_adpcm } from './adpcm.ts';
import type { Sb3Files } from './read_sb3.ts';
import type { Sb3Asset, Sb3Costume } from './sb3_project.ts';
import { STAGE_SCALE } from './scratch_values.ts';

/** The side of the transparent image that stands in for one without pixels. */
const BLANK_SIZE = 75;

export const file_name_of = ({ assetId, dataFormat }: Sb3Asset) => `${assetId}.${dataFormat}`;

const new_canvas = (width: number, height: number) =>
  Object.assign(document.createElement('canvas'), { width, height });

function enlarge(image: HTMLImageElement, is_svg: boolean) {
  const canvas = new_canvas(STAGE_SCALE * image.naturalWidth, STAGE_SCALE * image.naturalHeight);
  const context = canvas.getContext('2d');
  if (context && canvas.width > 0 && canvas.height > 0) {
    context.imageSmoothingEnabled = is_svg;
    context.drawImage(image, 0, 0, canvas.width, canvas.height);
  }
  const url = canvas.toDataURL();
  return url === 'data:,' ? new_canvas(BLANK_SIZE, BLANK_SIZE).toDataURL() : url;
}

/** Gives nothing when the file is missing or cannot be decoded. */
export async function convert_costume(costume: Sb3Costume, files: Sb3Files): Promise<StyleRecord | undefined> {
  const file_name = file_name_of(costume);
  const file = files.get(file_name);
  const format = costume.dataFormat.toLowerCase();
  const is_svg = format === 'svg';
  try {
    if (!file || !is_image_file_name(file_name)) throw new Error('The archive has no such image.');
    const content = is_svg ? drawable_svg(await file.text()) : file;
    const url = await read_as_data_url(new Blob([content], { type: `image/${is_svg ? 'svg+xml' : format}` }));
    const image = await load_image(url);
    const { naturalWidth: width, naturalHeight: height } = image;
    const { name, rotationCenterX = width / 2, rotationCenterY = height / 2 } = costume;
    // Most bitmaps have two pixels for each step of the Scratch stage already.
    const scale = is_svg || costume.bitmapResolution === 1 ? STAGE_SCALE : 1;
    return {
      ...defaults.style(),
      id: new_id(),
      name,
      url: scale === 1 ? url : enlarge(image, is_svg),
      rotate_center: { x: scale * (rotationCenterX - width / 2), y: scale * (rotationCenterY - height / 2) },
    };
  } catch (error) {
    console.warn(`The costume ${file_name} is left out`, error);
    return undefined;
  }
}

/** Gives nothing when the file is missing. */
export async function convert_sound(sound: Sb3Asset, files: Sb3Files): Promise<AudioRecord | undefined> {
  const file_name = file_name_of(sound);
  const file = files.get(file_name);
  if (!file || !is_audio_file_name(file_name)) {
    console.warn(`The sound ${file_name} is left out`);
    return undefined;
  }
  const decoded = decode_adpcm(await file.arrayBuffer());
  const data = decoded ? encode_wav(decoded) : new Blob([file], { type: `audio/${sound.dataFormat.toLowerCase()}` });
  return { ...defaults.sound(), id: new_id(), name: sound.name, url: await read_as_data_url(data) };
}
