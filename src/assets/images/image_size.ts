/** What an image is for. Images of other kinds keep their size. */
export type ImageRole = 'actor' | 'background' | 'cover' | 'face_detect';

type Size = { width: number; height: number };

/** Of the longer side, in px. */
const LIMITS: Partial<Record<ImageRole, number>> = { actor: 2048, background: 4096 };

/** The size in which an image is kept: with both sides within the limit of its role, and in its own proportion. */
export function get_kept_size({ width, height }: Size, role: ImageRole): Size {
  const limit = LIMITS[role] ?? Infinity;
  if (width <= limit && height <= limit) return { width, height };
  const ratio = width / height;
  return width > height
    ? { width: limit, height: Math.max(1, Math.round(limit / ratio)) }
    : { width: Math.max(1, Math.round(limit * ratio)), height: limit };
}
