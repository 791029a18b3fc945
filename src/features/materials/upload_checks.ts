import { load_image_files } from '#app/utils/images.ts';
import { MATERIAL_UPLOAD_MAX_BYTES } from './material_library.ts';

export const UPLOAD_TYPES = [
  'image/jpg',
  'image/jpeg',
  'image/png',
  'image/bmp',
  'audio/mp3',
  'audio/wav',
  'audio/mpeg',
];

export const is_sound_file = ({ type }: File) => type.startsWith('audio');

/** The toast that refuses a file, or nothing when it may be uploaded. */
export function refusal_of_upload({ size, type }: Pick<File, 'size' | 'type'>) {
  if (size > MATERIAL_UPLOAD_MAX_BYTES) return ['material_dialog/content/upload_size_limit', 'error'] as const;
  if (size === 0) return ['material_dialog/content/upload_file_empty', 'error'] as const;
  if (type === 'image/gif') return ['upload_error/drag_gif_tip', 'notice'] as const;
  if (!UPLOAD_TYPES.includes(type)) return ['material_dialog/content/upload_error', 'error'] as const;
  return undefined;
}

/** False for a sound. */
export async function is_broken_image(file: File) {
  const { broken, refused } = await load_image_files([file]);
  return broken.length + refused.length > 0;
}
