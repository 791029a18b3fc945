import { readFileSync } from 'node:fs';
import start_path_kit from 'pathkit-wasm/bin/pathkit.js';
import { cos, sin } from './drawing/shapes.ts';

type Path = {
  copy(): Path;
  transform(...matrix: number[]): Path;
  stroke(pen: { width: number; cap: unknown; join: unknown; miter_limit: number }): Path;
  simplify(): Path;
  op(other: Path, operation: unknown): Path;
  /** Each is a verb and its numbers. */
  toCmds(): number[][];
};
type Enums = Record<'StrokeCap' | 'StrokeJoin' | 'PathOp', Record<string, unknown>>;

const { FromSVGString, StrokeCap, StrokeJoin, PathOp }: Enums & { FromSVGString(d: string): Path } =
  await start_path_kit({ wasmBinary: readFileSync('node_modules/pathkit-wasm/bin/pathkit.wasm') });

/** What the eraser leaves of a thinner line, its round ends, is hardly seen. */
const THICK = 4;

/** Outlines are right to a quarter of a unit, so they are made of larger paths. */
const PRECISION = 4;

const MATRICES = {
  translate: (x: number, y = 0) => [1, 0, x, 0, 1, y, 0, 0, 1],
  scale: (x: number, y = x) => [x, 0, 0, 0, y, 0, 0, 0, 1],
  rotate: (angle: number) => [cos(angle), -sin(angle), 0, sin(angle), cos(angle), 0, 0, 0, 1],
};

/** From the last to the first, as they are applied. */
const read_transform = (list = '') =>
  [...list.matchAll(/(\w+)\(([^)]+)\)/g)].reverse().map(([, name, values = '']) => {
    const [x = 0, y] = values.split(' ').map(Number);
    return MATRICES[name as keyof typeof MATRICES](x, y);
  });

/** The paint editor erases and colours shapes, so a thick line becomes one, and so does a shape with its own rim. */
export const fill_thick_lines = (svg: string) =>
  svg.replace(/<path [^>]+?(?=\/?>)/g, (path) => {
    const read = (name: string) => new RegExp(` ${name}="([^"]+)"`).exec(path)?.[1];
    const [fill, stroke, width] = [read('fill'), read('stroke'), Number(read('stroke-width') ?? 1)];
    const matrices = read_transform(read('transform'));
    const size = matrices.reduce(
      (size, [a = 1, b = 0, , c = 0, d = 1]) => size * Math.sqrt(Math.abs(a * d - b * c)),
      1,
    );
    if (!stroke || (fill === 'none' ? width * size < THICK : fill !== stroke)) return path;
    const scale = PRECISION * size;
    const drawn = FromSVGString(read('d') ?? '').transform(...MATRICES.scale(scale));
    const line = drawn.copy().stroke({
      width: width * scale,
      cap: read('stroke-linecap') ? StrokeCap.ROUND : StrokeCap.BUTT,
      join: read('stroke-linejoin') ? StrokeJoin.ROUND : StrokeJoin.MITER,
      miter_limit: 4,
    });
    const outline = fill === stroke ? line.op(drawn, PathOp.UNION) : line.simplify();
    for (const matrix of [MATRICES.scale(1 / scale), ...matrices]) outline.transform(...matrix);
    const others = path.replace(/^<path| (d|fill|stroke[\w-]*|transform)="[^"]*"/g, '');
    return `<path d="${to_data(outline)}" fill="${stroke}" fill-rule="evenodd"${others}`;
  });

function to_data(path: Path) {
  let [x, y] = [0, 0];
  return path
    .toCmds()
    .map(([verb = 0, ...numbers]) => {
      // SVG has no conics, which round ends are made of.
      if (verb === 3) {
        const [cx = 0, cy = 0, to_x = 0, to_y = 0, weight = 1] = numbers;
        const pull = (4 * weight) / (3 + 3 * weight);
        const towards = (from: number, corner: number) => from + pull * (corner - from);
        numbers = [towards(x, cx), towards(y, cy), towards(to_x, cx), towards(to_y, cy), to_x, to_y];
      }
      [x = 0, y = 0] = numbers.slice(-2);
      return 'MLQCCZ'[verb] + numbers.map((value) => Math.round(value * 100) / 100).join(' ');
    })
    .join('');
}
