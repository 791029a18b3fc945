import corner from '#ui_kit/icons/cursors/cursor_corner.svg?raw';
import move from '#ui_kit/icons/cursors/cursor_move_painter.svg';
import rotate from '#ui_kit/icons/cursors/cursor_rotate.svg?raw';
import scale from '#ui_kit/icons/cursors/cursor_scale.svg?raw';

/** Browsers refuse larger cursors near the window's edge. */
const SIDE = 32;

function cursor(content: string, hotSpot: number, fallback: string) {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIDE}" height="${SIDE}">${content}</svg>`;
  return `url("data:image/svg+xml,${encodeURIComponent(svg)}") ${hotSpot} ${hotSpot}, ${fallback}`;
}

function turned(image: string, [width, height]: [number, number], angle: number, fallback: string) {
  const middle = SIDE / 2;
  const transform = `translate(${middle} ${middle}) rotate(${Math.round(angle)}) translate(${-width / 2} ${-height / 2})`;
  return cursor(`<g transform="${transform}">${image}</g>`, middle, fallback);
}

/** Black lines with a white edge, like the other cursors. */
const lined = (path: string) =>
  [`stroke="#fff" stroke-width="4"`, `stroke="#000" stroke-width="1.6"`]
    .map((stroke) => `<path d="${path}" fill="none" ${stroke} stroke-linecap="round" stroke-linejoin="round"/>`)
    .join('');

export const moveCursor = `url("${move}") 11 11, move`;
/** `angle` is the direction in which the handle pulls. */
export const scaleCursor = (angle: number) => turned(scale, [24, 24], angle + 45, 'nwse-resize');
/** `angle` is the frame's. */
export const rotateCursor = (angle: number) => turned(rotate, [28, 28], angle, 'grab');
export const roundRectCursor = (angle: number) => turned(corner, [24, 20], angle, 'ew-resize');

export const wandCursor = cursor(lined('M11 11l14 14M11 3v3M3 11h3M5 5l2 2M17 5l-2 2M5 17l2-2'), 11, 'crosshair');

const SCISSORS = 'M16 19a2.5 2.5 0 1 0 .01 0M21.5 13.5a2.5 2.5 0 1 0 .01 0';
export const cutCursor = (isOnRegion: boolean) =>
  cursor(lined(SCISSORS + (isOnRegion ? 'M15 19L12 5M19 15L5 12' : 'M15 19L8 7M19 15L7 8')), 11, 'crosshair');
