/** A filled path. */
export type Shape = { d: string; fill: string };
type Stroke = { d: string; fill?: string; stroke: string; width: number };
type Group = { attributes: string; content: Drawing };

/** Earlier parts lie behind later ones. A string is finished SVG markup. */
export type Drawing = Shape | Stroke | Group | string | false | undefined | Drawing[];

export type Point = [x: number, y: number];

const round = (value: number) => Math.round(value * 100) / 100;
const tidy = (d: string) => d.replace(/-?\d*\.\d+(e-\d+)?/g, (value) => String(round(Number(value))));

export function to_markup(drawing: Drawing): string {
  if (!drawing) return '';
  if (typeof drawing === 'string') return drawing;
  if (Array.isArray(drawing)) return drawing.map(to_markup).join('');
  if ('content' in drawing) return `<g ${drawing.attributes}>${to_markup(drawing.content)}</g>`;
  if (!drawing.d) return '';
  const filled = `<path d="${tidy(drawing.d)}" fill="${drawing.fill ?? 'none'}"`;
  if (!('stroke' in drawing)) return `${filled}/>`;
  const pen = `stroke="${drawing.stroke}" stroke-width="${round(drawing.width)}"`;
  return `${filled} ${pen} stroke-linecap="round" stroke-linejoin="round"/>`;
}

export const shape = (d: string, fill: string): Shape => ({ d, fill });
export const line = (d: string, stroke: string, width: number): Stroke => ({ d, stroke, width });

export const oval = (x: number, y: number, rx: number, ry: number, fill: string) =>
  shape(`M${x - rx} ${y}a${rx} ${ry} 0 1 1 ${2 * rx} 0a${rx} ${ry} 0 1 1 ${-2 * rx} 0Z`, fill);

export const disc = (x: number, y: number, r: number, fill: string) => oval(x, y, r, r, fill);

export const ring = (x: number, y: number, r: number, stroke: string, width: number) =>
  line(disc(x, y, r, stroke).d, stroke, width);

export function rect(x: number, y: number, width: number, height: number, fill: string, radius = 0) {
  if (!radius) return shape(`M${x} ${y}h${width}v${height}h${-width}Z`, fill);
  const r = Math.min(radius, width / 2, height / 2);
  const [w, h, arc] = [width - 2 * r, height - 2 * r, `a${r} ${r} 0 0 1`];
  return shape(
    `M${x + r} ${y}h${w}${arc} ${r} ${r}v${h}${arc} ${-r} ${r}h${-w}${arc} ${-r} ${-r}v${-h}${arc} ${r} ${-r}Z`,
    fill,
  );
}

/** A doorway that stands on `x`, `y`. */
export const arch = (x: number, y: number, width: number, height: number, fill: string) =>
  shape(`M${x - width / 2} ${y}v${width / 2 - height}a${width / 2} ${width / 2} 0 0 1 ${width} 0V${y}Z`, fill);

/** The shape with rounded corners, which make it larger by `radius`. */
export const soft = ({ d, fill }: Shape, radius = 3): Stroke => ({ d, fill, stroke: fill, width: 2 * radius });

export const sin = (degrees: number) => Math.sin((degrees * Math.PI) / 180);
export const cos = (degrees: number) => sin(degrees + 90);

/** Angles are in degrees, clockwise from straight up. */
export const polar = (angle: number, distance: number): Point => [sin(angle) * distance, -cos(angle) * distance];

export const through = (points: Point[]) => `M${points.map((point) => point.join(' ')).join('L')}`;

export const times = <T>(count: number, make: (index: number) => T) => Array.from({ length: count }, (_, i) => make(i));

export function star(x: number, y: number, r: number, fill: string, tips = 5, waist = 0.52) {
  const corners = times(2 * tips, (i) => polar((180 * i) / tips, i % 2 ? r * waist : r));
  return shape(`${through(corners.map(([dx, dy]) => [x + dx, y + dy]))}Z`, fill);
}

export const twinkle = (x: number, y: number, r: number, fill: string) =>
  shape(
    `M${x} ${y - r}Q${x} ${y} ${x + r} ${y}Q${x} ${y} ${x} ${y + r}Q${x} ${y} ${x - r} ${y}Q${x} ${y} ${x} ${y - r}Z`,
    fill,
  );

export const heart = (fill: string) =>
  shape('M0 22C-10 15 -25 5 -25 -8C-25 -23 -6 -27 0 -13C6 -27 25 -23 25 -8C25 5 10 15 0 22Z', fill);

const transformed = (transform: string, content: Drawing): Drawing => ({
  attributes: `transform="${tidy(transform)}"`,
  content,
});

/** Moves the drawing's origin to `x`, `y`, where it is scaled and turned. */
export const at = (x: number, y: number, content: Drawing, scale = 1, angle = 0) =>
  transformed(
    `translate(${x} ${y})${angle ? ` rotate(${angle})` : ''}${scale === 1 ? '' : ` scale(${scale})`}`,
    content,
  );

export const turn = (angle: number, content: Drawing) => transformed(`rotate(${angle})`, content);
export const stretch = (x: number, y: number, content: Drawing) => transformed(`scale(${x} ${y})`, content);
export const mirror = (content: Drawing) => stretch(-1, 1, content);
export const both_sides = (content: Drawing) => [mirror(content), content];
export const around = (count: number, make: (index: number) => Drawing) =>
  times(count, (i) => turn((360 * i) / count, make(i)));

export const fade = (opacity: number, content: Drawing): Drawing =>
  opacity < 1 ? { attributes: `opacity="${round(opacity)}"`, content } : content;

/** A number from 0 to 1 that looks random and is the same in every run. */
export function noise(index: number, seed = 0) {
  const value = Math.sin(index * 127.1 + seed * 311.7 + 1) * 43758.5453;
  return value - Math.floor(value);
}

/** The entry at `index`, starting over at the end of the list. */
export const cycle = <T>(list: readonly T[], index: number) => list[index % list.length] as T;
