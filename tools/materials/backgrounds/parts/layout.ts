import { dim } from '../../drawing/colours.ts';
import { emoji } from '../../drawing/emoji.ts';
import { lit_part } from '../../drawing/shading.ts';
import { at, type Drawing, noise, rect, type Shape, shape, times } from '../../drawing/shapes.ts';

// A background runs from x = -800 to 800 and from y = 0 down to 900. Its left and right edges meet when it scrolls.
export const LEFT = -800;
export const WIDTH = 1600;

export const band = (top: number, bottom: number, colour: string) => rect(LEFT, top, WIDTH, bottom - top, colour);

type Spot = [x: number, y: number, scale?: number, angle?: number];

/** What stands near an edge is drawn once more beyond the other one, in case it reaches across. */
export const place = (drawing: Drawing, ...spots: Spot[]) =>
  spots.map(([x, y, scale, angle]) => [
    at(x, y, drawing, scale, angle),
    Math.abs(x) >= 600 && at(x - Math.sign(x) * WIDTH, y, drawing, scale, angle),
  ]);

/** At even steps from edge to edge. */
export const row = (count: number, draw: (x: number, index: number) => Drawing) =>
  times(count, (i) => draw(LEFT + ((i + 0.5) * WIDTH) / count, i));

/** Loosely over the whole width, between two heights and in differing sizes. */
export const scatter = (count: number, top: number, bottom: number, draw: (index: number) => Drawing) =>
  row(count, (x, i) => {
    const [shift, depth] = [((noise(i, top) - 0.5) * WIDTH * 0.6) / count, (i * 0.618 + noise(i, bottom) * 0.3) % 1];
    return at(x * 0.98 + shift, top + (bottom - top) * depth, draw(i), 0.7 + 0.5 * noise(i, count));
  });

export const grid = (columns: number, rows: number, draw: (column: number, level: number) => Drawing) =>
  times(columns * rows, (i) => draw(i % columns, Math.floor(i / columns)));

/** A shape with the gentle shade of a background. */
export const block = (body: Shape, depth = 10) => [shape(body.d, dim(body.fill)), lit_part(body, depth)];

/** A small picture on a shelf or a table, standing on `x`, `y`. */
export const prop = (name: string, x: number, y: number, size = 64) => at(x, y - size * 0.44, emoji(name), size / 32);

export const PASTELS = ['#F79C94', '#FFD27D', '#8FD9B6', '#8CC6F5', '#C3A6F0'];
