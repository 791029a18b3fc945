import { to_degrees } from '#app/utils/numbers.ts';
import type { FloatLayer } from '../document/float_layer.ts';
import { CORNERS, type FramePlace, type HandleFrame, SIDES } from '../geometry/handle_frame.ts';
import { rotateCursor, roundRectCursor, scaleCursor } from './cursors.ts';

export type Handle = { kind: 'scale' | 'rotate' | 'close' | 'roundRect'; place: FramePlace; point: paper.Point };

/** Screen pixels. */
export const BUTTON_RADIUS = 12;
export const ROTATE_DISTANCE = 36;

export const scaleHandles = (frame: HandleFrame): Handle[] =>
  [...CORNERS, ...SIDES].map((place) => ({ kind: 'scale', place, point: frame.pointAt(place) }));

/** Under the bottom side: at its left end for sharp corners, at its middle for the roundest. */
export function roundRectHandle(frame: HandleFrame, ratio: number, pixel: number): Handle {
  const place = { x: ratio - 1, y: 1 };
  return { kind: 'roundRect', place, point: frame.pointAt(place, { x: 0, y: 13 * pixel }) };
}

export function buttonHandles(frame: HandleFrame, pixel: number): Handle[] {
  const [top, corner] = [
    { x: 0, y: -1 },
    { x: -1, y: -1 },
  ];
  return [
    { kind: 'rotate', place: top, point: frame.pointAt(top, { x: 0, y: -ROTATE_DISTANCE * pixel }) },
    // Beside the corner, whose own handle must not delete.
    { kind: 'close', place: corner, point: frame.pointAt(corner, { x: -15 * pixel, y: -15 * pixel }) },
  ];
}

/** The nearest handle within reach. The middle of a small frame is for moving it, although handles reach there. */
export function handleAt(handles: Handle[], frame: HandleFrame, point: paper.Point, reach: number, pixel: number) {
  if (frame.contains(point, 0.7)) return undefined;
  const distance = (handle: Handle) => handle.point.getDistance(point);
  const isButton = ({ kind }: Handle) => kind === 'rotate' || kind === 'close';
  return handles
    .filter((handle) => distance(handle) <= Math.max(reach, isButton(handle) ? BUTTON_RADIUS * pixel : 0))
    .sort((a, b) => distance(a) - distance(b))[0];
}

export function cursorOf({ kind, place }: Handle, { angle }: HandleFrame) {
  if (kind === 'scale') return scaleCursor(angle + to_degrees(Math.atan2(place.y, place.x)));
  if (kind === 'close') return 'pointer';
  return kind === 'rotate' ? rotateCursor(angle) : roundRectCursor(angle);
}

export const drawRoundRectHandle = (layer: FloatLayer, { point }: Handle, { angle }: HandleFrame) =>
  layer.mark('M0-5L5 3.5H-5z', point, angle, { fill: 'white', stroke: layer.color, width: 1.5 });
