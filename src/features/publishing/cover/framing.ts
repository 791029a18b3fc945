import { clamp } from '#app/utils/numbers.ts';

/** Which square of an image is shown. `x` and `y` are its centre, in parts of the image's width and height. */
export type Framing = { scale: number; x: number; y: number };

export const CENTRED: Framing = { scale: 1, x: 0.5, y: 0.5 };
export const MAX_SCALE = 2;

/** Where an image lies in a square window of side 1, which it always covers. `aspect` is width by height. */
export function place_image({ scale, x, y }: Framing, aspect: number) {
  const [width, height] = [scale * Math.max(aspect, 1), scale * Math.max(1 / aspect, 1)];
  return { left: clamp(0.5 - x * width, 1 - width, 0), top: clamp(0.5 - y * height, 1 - height, 0), width, height };
}

/** After the image was dragged by these parts of the window. It stops at its edges. */
export function drag_image(framing: Framing, aspect: number, dx: number, dy: number): Framing {
  const { left, top, width, height } = place_image(framing, aspect);
  const centre = (start: number, side: number) => (0.5 - clamp(start, 1 - side, 0)) / side;
  return { scale: framing.scale, x: centre(left + dx, width), y: centre(top + dy, height) };
}
