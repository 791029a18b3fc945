/** How the frames of a converted clip lie in sprite sheets. */
import { v4 as new_id } from 'uuid';
import type { Size } from '#document/project_document.ts';

/** Frames a second. */
export const FRAME_RATE = 10;
const MAX_SHEET_SIDE = 4096;

type SheetLayout = Size & { count: number };

export function frame_size({ width, height }: Size): Size {
  if (width <= 480 || height <= 480) return { width, height };
  return width > height ? { width: 480, height: 270 } : { width: 270, height: 480 };
}

const columns_of = (frame: Size) => Math.floor(MAX_SHEET_SIDE / frame.width);

/** The upper left corner of a sheet's frame, counted from 0. */
export const cell_of = (frame: Size, index: number) => ({
  x: (index % columns_of(frame)) * frame.width,
  y: Math.floor(index / columns_of(frame)) * frame.height,
});

export function lay_out_sheets(frame: Size, frame_count: number): SheetLayout[] {
  const columns = columns_of(frame);
  const per_sheet = columns * Math.floor(MAX_SHEET_SIDE / frame.height);
  if (!per_sheet) throw new Error('A frame is larger than a sheet.');
  return Array.from({ length: Math.ceil(frame_count / per_sheet) }, (_, index) => {
    const count = Math.min(per_sheet, frame_count - index * per_sheet);
    return { count, width: columns * frame.width, height: Math.ceil(count / columns) * frame.height };
  });
}

/** In the "JSON hash" format of sprite sheets. Players expect the frame's size in `meta.size`. */
export function build_sheet_description(image: string, frame: Size, count: number) {
  const size = { w: frame.width, h: frame.height };
  const sheet_id = new_id();
  const frames = Array.from({ length: count }, (_, index) => [
    `${sheet_id}-${index + 1}.jpg`,
    {
      frame: { ...cell_of(frame, index), ...size },
      rotated: false,
      trimmed: false,
      spriteSourceSize: { x: 0, y: 0, ...size },
      sourceSize: size,
      pivot: { x: 0.5, y: 0.5 },
    },
  ]);
  const meta = { app: '', version: '', image, format: 'RGBA8888', size, scale: 1 };
  return JSON.stringify({ frames: Object.fromEntries(frames), meta });
}
