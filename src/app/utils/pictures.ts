const PICTURE_TYPES = ['image/jpg', 'image/jpeg', 'image/png', 'image/gif', 'image/bmp', 'image/svg+xml'];
const MAX_GIF_SIZE = 10_485_760;
const MAX_PICTURE_SIZE = 5_242_880;

export const is_gif_file = (file: File) => file.type.endsWith('gif');

/** An image of another origin loads only if that origin lets a canvas read it. */
export async function load_picture(src: string) {
  const picture = new Image();
  picture.crossOrigin = 'anonymous';
  picture.src = src;
  await picture.decode();
  return picture;
}

async function can_be_shown(file: File) {
  const url = URL.createObjectURL(file);
  try {
    await load_picture(url);
    return true;
  } catch {
    return false;
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** Keeps the files that are pictures of an accepted kind and size, and tells why others were left out. */
export async function load_image_files(files: File[]) {
  const result = {
    files: [] as File[],
    has_failed_load: false,
    has_unsupported_format: false,
    has_oversize_img: false,
  };
  for (const file of files) {
    if (!PICTURE_TYPES.includes(file.type)) result.has_unsupported_format = true;
    else if (file.size > (is_gif_file(file) ? MAX_GIF_SIZE : MAX_PICTURE_SIZE)) result.has_oversize_img = true;
    else if (!(await can_be_shown(file))) result.has_failed_load = true;
    else result.files.push(file);
  }
  return result;
}

/** Draws the picture again in its own size, as a data URL. The quality (0 to 100) counts for "jpg". */
export async function reencode_image(src: string, quality = 30, format: 'jpg' | 'png' = 'jpg') {
  const picture = await load_picture(src);
  const canvas = document.createElement('canvas');
  canvas.width = picture.naturalWidth;
  canvas.height = picture.naturalHeight;
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  context.drawImage(picture, 0, 0);
  return format === 'png' ? canvas.toDataURL('image/png') : canvas.toDataURL('image/jpeg', quality / 100);
}
