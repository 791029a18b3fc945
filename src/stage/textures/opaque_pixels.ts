import type { Point, Size } from '#document/project_document.ts';

/** Which pixels of an image can be seen: one byte for each, row by row, 0 for a fully transparent one. */
export type OpaquePixels = Size & { mask: Uint8Array };

export const is_opaque = ({ width, height, mask }: OpaquePixels, x: number, y: number) =>
  x >= 0 && y >= 0 && x < width && y < height && mask[y * width + x] !== 0;

const GRID_STEP = 12;

/** Sample points within the image: the corners of a grid whose four neighbouring pixels are all opaque. */
export function internal_points(pixels: OpaquePixels): Point[] {
  const points: Point[] = [];
  for (let y = 0; y < pixels.height; y += GRID_STEP) {
    for (let x = 0; x <= pixels.width; x += GRID_STEP) {
      const is_inside =
        is_opaque(pixels, x - 1, y - 1) &&
        is_opaque(pixels, x, y - 1) &&
        is_opaque(pixels, x - 1, y) &&
        is_opaque(pixels, x, y);
      if (is_inside) points.push({ x, y });
    }
  }
  return points;
}

type Step = readonly [x: number, y: number];

// By direction: right, down, left, up. A quarter turn to the right is the next one.
const STEPS: Step[] = [
  [1, 0],
  [0, 1],
  [-1, 0],
  [0, -1],
];
/** From a corner, the pixel ahead at the right hand: there the area goes on, or the line turns around it. */
const AHEAD_RIGHT: Step[] = [
  [0, 0],
  [-1, 0],
  [-1, -1],
  [0, -1],
];
const AHEAD_LEFT: Step[] = [
  [0, -1],
  [0, 0],
  [-1, 0],
  [-1, -1],
];

/**
 * The outer edges of all opaque areas, each as the closed line along its pixel corners, with the area at the right hand.
 * Corners that touch only diagonally belong to areas of their own.
 */
export function outlines(pixels: OpaquePixels): Point[][] {
  const { width, height } = pixels;
  const walked = new Uint8Array((width + 1) * (height + 1)); // top edges that a line has passed
  const lines: Point[][] = [];
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (is_opaque(pixels, x, y) && !is_opaque(pixels, x, y - 1) && !walked[y * (width + 1) + x]) {
        const line = walk_edge(pixels, { x, y }, walked);
        if (signed_area(line) > 0) lines.push(line); // the edge of a hole runs the other way round
      }
    }
  }
  return lines;
}

function walk_edge(pixels: OpaquePixels, start: Point, walked: Uint8Array): Point[] {
  const line: Point[] = [];
  let { x, y } = start;
  let direction = 0;
  do {
    line.push({ x, y });
    if (direction === 0) walked[y * (pixels.width + 1) + x] = 1;
    const [step_x, step_y] = STEPS[direction] as Step;
    x += step_x;
    y += step_y;
    const is_ahead = (side: typeof AHEAD_RIGHT) => {
      const [offset_x, offset_y] = side[direction] as Step;
      return is_opaque(pixels, x + offset_x, y + offset_y);
    };
    if (!is_ahead(AHEAD_RIGHT)) direction = (direction + 1) % 4;
    else if (is_ahead(AHEAD_LEFT)) direction = (direction + 3) % 4;
  } while (x !== start.x || y !== start.y || direction !== 0);
  return line;
}

/** Twice the area; above 0 for a line that runs clockwise on the screen. */
export function signed_area(line: Point[]) {
  let area = 0;
  let before = line.at(-1);
  for (const point of line) {
    if (before) area += before.x * point.y - point.x * before.y;
    before = point;
  }
  return area;
}

const OUTLINE_STEP = 5;

/** Sample points along the edges of the opaque areas. */
export const bounds_points = (pixels: OpaquePixels): Point[] =>
  outlines(pixels).flatMap((line) => line.filter((_, i) => i % OUTLINE_STEP === 0));
