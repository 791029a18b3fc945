/** What a picture is for. Pictures of other kinds keep their size. */
export type PictureRole = 'actor' | 'background' | 'cover' | 'face_detect';

type Size = { width: number; height: number };

/** Of the longer side, in px. */
const LIMITS: Partial<Record<PictureRole, number>> = { actor: 2048, background: 4096 };

/** The size in which a picture is kept: with both sides within the limit of its role, and in its own proportion. */
export function get_kept_size({ width, height }: Size, role: PictureRole): Size {
  const limit = LIMITS[role] ?? Infinity;
  if (width <= limit && height <= limit) return { width, height };
  const ratio = width / height;
  return width > height
    ? { width: limit, height: Math.max(1, Math.round(limit / ratio)) }
    : { width: Math.max(1, Math.round(limit * ratio)), height: limit };
}
