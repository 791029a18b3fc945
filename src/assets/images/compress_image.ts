import type { ImageRole } from './image_size.ts';
import { ask_image_worker } from './image_worker.ts';

const COMPRESSED_TYPES = ['image/jpeg', 'image/jpg', 'image/png'];

/**
 * Makes an image small before it is kept: one that is too large for its role is scaled down, and all are encoded again
 * in fewer bytes. An image that cannot be read, or is neither PNG nor JPEG, comes back as it was.
 */
export async function compress_image(image: Blob, role: ImageRole): Promise<{ image: Blob; is_resize: boolean }> {
  if (!COMPRESSED_TYPES.includes(image.type)) return { image, is_resize: false };
  try {
    return await ask_image_worker('compress', { image, role });
  } catch (error) {
    console.warn('An image is kept as it was', error);
    return { image, is_resize: false };
  }
}
