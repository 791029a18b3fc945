import type { PictureRole } from './picture_size.ts';
import { ask_picture_worker } from './picture_worker.ts';

const COMPRESSED_TYPES = ['image/jpeg', 'image/jpg', 'image/png'];

/**
 * Makes a picture small before it is kept: one that is too large for its role is scaled down, and all are encoded again
 * in fewer bytes. A picture that cannot be read, or is neither PNG nor JPEG, comes back as it was.
 */
export async function compress_image(picture: Blob, role: PictureRole): Promise<{ picture: Blob; is_resize: boolean }> {
  if (!COMPRESSED_TYPES.includes(picture.type)) return { picture, is_resize: false };
  try {
    return await ask_picture_worker('compress', { picture, role });
  } catch (error) {
    console.warn('A picture is kept as it was', error);
    return { picture, is_resize: false };
  }
}
