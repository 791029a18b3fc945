// Builds the icon sprites of the editor and the single images; the README beside it tells how to add one.
// Strokes become filled outlines, so `fill` alone colours an icon wherever its symbol is used.

// biome-ignore-all lint/style/noNonNullAssertion: neighbours in a ring of points are always there
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import initCanvasKit, { type Path } from 'canvaskit-wasm';
import { createTangent, fitCubic } from 'fit-curve';

interface Drawing {
  /** Name in the family. */
  from?: string;
  /** File in own/, without ".svg". */
  own?: string;
  /** Take the drawing of another id. */
  same?: string;
  /** Family only: the filled form. */
  filled?: boolean;
  /** Family only: the elements to draw, by position. */
  parts?: number[];
  /** Family only: elements of the second tone, by position. */
  second?: number[];
  mirrored?: boolean;
  /** Degrees, clockwise. */
  turned?: number;
  /** The size in px at which it is mostly shown; sets the line width. */
  size?: number;
  /** Line width on the 24 grid, instead of the one that `size` gives. */
  line?: number;
  /** Fill the box: for ticks, carets and solid glyphs shown at 8 to 18 px. */
  tight?: boolean;
  /** Crosses, plus signs and chevrons: at `size` as heavy as the icons beside them, with air around. */
  sign?: boolean;
  /** Width and height of the viewBox. */
  box?: [number, number];
  /** Colour of the whole drawing, for icons with a meaning of their own. */
  colour?: string;
  /** White on a rounded tile of this colour. */
  tile?: string;
  note?: string;
}
interface Layer {
  paint: string;
  second: boolean;
  path: Path;
}
type Matrix = [number, number, number, number, number, number];
type Attributes = Record<string, string>;

/** One sprite for the window, and one for each part that loads later: the groups of icons.json in it. */
const sprites = {
  editor: ['header', 'categories', 'editor', 'kit'],
  extension_cards: ['extensions'],
  midi_painter: ['midi'],
  paint_editor: ['painter', 'shapes'],
};

const here = dirname(fileURLToPath(import.meta.url));
const sprite_folder = join(here, '../../src/ui_kit/icons/sprites');
/** Where the images of a group go. */
const image_folders: Record<string, string> = {
  block_icons: 'src/blocks/definitions/images',
  board_icons: 'src/features/hardware/block_icons',
  flyout: 'resources/icons/flyout',
  stage: 'src/stage/icons',
  cursors: 'src/ui_kit/icons/cursors',
};
const family = join(here, 'node_modules/@tabler/icons/icons');
const icons: {
  symbols: Record<string, Record<string, Drawing>>;
  images: Record<string, Record<string, Drawing>>;
} = JSON.parse(readFileSync(join(here, 'icons.json'), 'utf8'));
const kit = await initCanvasKit();

const multiply = (m: Matrix, n: Matrix): Matrix => [
  m[0] * n[0] + m[2] * n[1],
  m[1] * n[0] + m[3] * n[1],
  m[0] * n[2] + m[2] * n[3],
  m[1] * n[2] + m[3] * n[3],
  m[0] * n[4] + m[2] * n[5] + m[4],
  m[1] * n[4] + m[3] * n[5] + m[5],
];

type Point = [number, number];
interface Contour {
  letters: string[];
  points: Point[];
}

/** The contours of a path as CanvasKit writes it (absolute M, L, Q, C and Z), moved. */
function readContours(svg: string, m: Matrix): Contour[] {
  const place = (x: number, y: number): Point => [m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5]];
  return svg
    .split('M')
    .slice(1)
    .map((part) => {
      const points = [...part.matchAll(/([-\d.e]+)[ ,]+([-\d.e]+)/g)].map(([, x, y]) => place(Number(x), Number(y)));
      return { letters: [...part.replace(/[^LQC]/g, '')], points };
    });
}

const POINTS: Record<string, number> = { L: 1, Q: 2, C: 3 };
const SAMPLES = 8;

/** The point of a Bézier curve at `t`, from 0 to 1. */
function pointAt(curve: Point[], t: number): Point {
  if (curve.length === 1) return curve[0]!;
  const between = curve.slice(1).map(([x, y], i): Point => {
    const [fromX, fromY] = curve[i]!;
    return [fromX + (x - fromX) * t, fromY + (y - fromY) * t];
  });
  return pointAt(between, t);
}

/** CanvasKit makes a round end of many short curves. Here as few as possible lead from one corner to the next. */
function joinCurves({ letters, points }: Contour, tolerance: number): Contour {
  const joined: Contour = { letters: [], points: points.slice(0, 1) };
  const add = (letter: string, step: Point[]) => {
    joined.letters.push(letter);
    joined.points.push(...step);
  };
  let samples: Point[] = [];
  let [start, end]: [Point, Point] = [
    [0, 0],
    [0, 0],
  ];
  const finish = () => {
    const curves = samples.length ? fitCubic(samples, start, end, tolerance ** 2) : [];
    for (const [, ...curve] of curves) add('C', curve);
    samples = [];
  };
  let next = 1;
  for (const letter of letters) {
    const curve = points.slice(next - 1, next + POINTS[letter]!);
    next += POINTS[letter]!;
    if (letter === 'L') {
      finish();
      add('L', curve.slice(1));
      continue;
    }
    const direction = createTangent(curve[1]!, curve[0]!);
    const isSmooth = direction[0] * end[0] + direction[1] * end[1] < -0.99;
    if (!isSmooth) finish();
    if (!samples.length) [samples, start] = [[curve[0]!], direction];
    for (let i = 1; i <= SAMPLES; i++) samples.push(pointAt(curve, i / SAMPLES));
    end = createTangent(curve.at(-2)!, curve.at(-1)!);
  }
  finish();
  return joined;
}

/** Whether a point lies in the polygon of a contour's points (near enough: the curves are short). */
function contains({ points }: Contour, [x, y]: Point): boolean {
  let inside = false;
  points.forEach(([ax, ay], i) => {
    const [bx, by] = points.at(i - 1)!;
    if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) inside = !inside;
  });
  return inside;
}

const isClockwise = ({ points }: Contour) =>
  points.reduce((sum, [x, y], i) => sum + x * points.at(i - 1)![1] - y * points.at(i - 1)![0], 0) < 0;

/** Path text in which holes run against their surroundings, so that it needs no fill rule. */
function writePath(svg: string, matrix: Matrix, size: number): string {
  const digits = size > 200 ? 0 : 2;
  const contours = readContours(svg, matrix).filter(({ letters }) => letters.length > 1);
  const text = (n: number) => String(Number(n.toFixed(digits)));
  return contours
    .map((contour) => {
      const around = contours.filter((other) => {
        const hits = contour.points.filter((point) => contains(other, point)).length;
        return other !== contour && hits > contour.points.length / 2;
      });
      const turn = isClockwise(contour) !== (around.length % 2 === 0);
      const { letters, points: exact } = joinCurves(
        turn ? { letters: contour.letters.toReversed(), points: contour.points.toReversed() } : contour,
        size / 1000,
      );
      const points = exact.map(([x, y]): Point => [Number(x.toFixed(digits)), Number(y.toFixed(digits))]);
      let [x, y] = points[0]!;
      let next = 1;
      const steps = letters.map((letter) => {
        const step = points.slice(next, next + POINTS[letter]!);
        next += step.length;
        const numbers = step.flatMap((point) => [text(point[0] - x), text(point[1] - y)]);
        [x, y] = step.at(-1)!;
        return letter.toLowerCase() + numbers.join(' ').replaceAll(' -', '-');
      });
      return `M${points[0]!.map(text).join(' ')}${steps.join('')}z`;
    })
    .join('');
}

function outline(tag: string, a: Attributes): string {
  const n = (name: string, otherwise = 0) => (a[name] === undefined ? otherwise : Number(a[name]));
  if (tag === 'path') return a.d ?? '';
  if (tag === 'line') return `M${n('x1')} ${n('y1')}L${n('x2')} ${n('y2')}`;
  if (tag === 'polyline' || tag === 'polygon') return `M${a.points}${tag === 'polygon' ? 'Z' : ''}`;
  if (tag === 'rect') {
    const [x, y, w, h] = [n('x'), n('y'), n('width'), n('height')];
    const r = Math.min(n('rx'), w / 2, h / 2);
    const corner = (dx: number, dy: number) => (r ? `a${r} ${r} 0 0 1 ${dx} ${dy}` : '');
    return (
      `M${x + r} ${y}h${w - 2 * r}${corner(r, r)}v${h - 2 * r}${corner(-r, r)}` +
      `h${2 * r - w}${corner(-r, -r)}v${2 * r - h}${corner(r, -r)}Z`
    );
  }
  const [rx, ry] = tag === 'circle' ? [n('r'), n('r')] : [n('rx'), n('ry')];
  return `M${n('cx') - rx} ${n('cy')}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0Z`;
}

function combine(one: Path, two: Path, operation: 'Union' | 'Difference'): Path {
  const path = kit.Path.MakeFromOp(one, two, kit.PathOp[operation]);
  if (!path) throw new Error('outlines could not be combined');
  return path;
}

function readLayers(file: string, icon: Drawing, line: number): Layer[] {
  const text = readFileSync(file, 'utf8').replace(/<!--.*?-->/gs, '');
  const layers: Layer[] = [];
  const groups: Attributes[] = [{}];
  let position = -1;
  for (const [, close, tag, body] of text.matchAll(/<(\/?)([a-z]+)([^>]*)>/gi)) {
    if (close) {
      if (tag === 'g') groups.pop();
      continue;
    }
    const own = Object.fromEntries([...body!.matchAll(/([\w-]+)="([^"]*)"/g)].map((m) => [m[1], m[2]]));
    const a: Attributes = { ...groups.at(-1), ...own };
    if (tag === 'svg' || tag === 'g') {
      groups.push(a);
      continue;
    }
    if (tag === 'title') continue;
    const fill = a.fill ?? 'currentColor';
    const stroke = a.stroke ?? 'none';
    if (fill === 'none' && stroke === 'none') continue;
    position += 1;
    if (icon.parts && !icon.parts.includes(position)) continue;
    const shape = kit.Path.MakeFromSVGString(outline(tag!, a));
    if (!shape) throw new Error(`${file}: unreadable outline`);
    const widen = (width: number) =>
      shape.makeStroked({
        width,
        precision: 4,
        cap: a['stroke-linecap'] === 'butt' ? kit.StrokeCap.Butt : kit.StrokeCap.Round,
        join: a['stroke-linejoin'] === 'miter' ? kit.StrokeJoin.Miter : kit.StrokeJoin.Round,
      });
    // The root's width of 2 stands for "the family's line"; other widths are meant as written.
    const width = a['stroke-width'] === undefined || a['stroke-width'] === '2' ? line : Number(a['stroke-width']);
    const areas: [string, Path][] = [];
    if (fill !== 'none') areas.push([fill, combine(shape, shape, 'Union')]);
    const widened = stroke === 'none' ? null : widen(width);
    if (widened) areas.push([stroke, combine(widened, widened, 'Union')]);
    for (const [colour, area] of areas) {
      if ('data-cut' in a) {
        for (const layer of layers) layer.path = combine(layer.path, area, 'Difference');
        continue;
      }
      const second = 'data-second' in a || (icon.second?.includes(position) ?? false);
      const paint = colour === 'currentColor' ? '' : colour;
      const last = second ? layers.find((layer) => layer.second) : layers.findLast((layer) => !layer.second);
      if (last && last.paint === paint && (second || last === layers.findLast((layer) => !layer.second)))
        last.path = combine(last.path, area, 'Union');
      else if (second) layers.unshift({ paint, second, path: area });
      else layers.push({ paint, second, path: area });
    }
  }
  return layers.filter((layer) => !layer.path.isEmpty());
}

/** Lines stay about 1.5 to 2.5 px wide at the size an icon is shown at. */
function lineFor(size: number, sign = false): number {
  if (size <= 28) return sign ? Math.max(2, 36 / size) : 2;
  return size <= 40 ? 1.75 : 1.5;
}

function draw(icon: Drawing): { box: [number, number]; paths: string } {
  const box = icon.box ?? [1024, 1024];
  const [w, h] = box;
  const file = icon.own
    ? join(here, 'own', `${icon.own}.svg`)
    : join(family, icon.filled ? 'filled' : 'outline', `${icon.from}.svg`);
  const size = icon.size ?? 24;
  // The smaller a sign, the more of its box it takes.
  const reach = icon.sign ? 0.7 + 6 / size : 1;
  const layers = readLayers(file, icon, (icon.line ?? lineFor(size, icon.sign)) / reach);
  if (!layers.length) throw new Error('empty drawing');
  let matrix: Matrix = [1, 0, 0, 1, -12, -12];
  if (icon.mirrored) matrix = multiply([-1, 0, 0, 1, 0, 0], matrix);
  if (icon.turned) {
    const angle = (icon.turned * Math.PI) / 180;
    const [c, s] = [Math.cos(angle), Math.sin(angle)];
    matrix = multiply([c, s, -s, c, 0, 0], matrix);
  }
  let scale = (Math.min(w, h) / 24) * reach;
  if (icon.tile) scale *= 0.62;
  let [x, y] = [0, 0];
  if (icon.tight) {
    const corners = layers.flatMap(({ path }) => {
      const [l, t, r, b] = path.computeTightBounds() as unknown as [number, number, number, number];
      return [
        [l, t],
        [r, t],
        [l, b],
        [r, b],
      ].map(([px, py]) => [
        matrix[0] * px! + matrix[2] * py! + matrix[4],
        matrix[1] * px! + matrix[3] * py! + matrix[5],
      ]);
    });
    const xs = corners.map((corner) => corner[0]!);
    const ys = corners.map((corner) => corner[1]!);
    const [left, right, top, bottom] = [Math.min(...xs), Math.max(...xs), Math.min(...ys), Math.max(...ys)];
    const room = icon.box ? 1 : 11 / 12;
    scale = Math.min((w * room) / (right - left), (h * room) / (bottom - top));
    [x, y] = [-(left + right) / 2, -(top + bottom) / 2];
  }
  matrix = multiply([scale, 0, 0, scale, w / 2 + x * scale, h / 2 + y * scale], matrix);
  const colour = icon.tile ? '#fff' : icon.colour;
  const paths = layers.map(({ paint, path }) => {
    const d = writePath(path.toSVGString(), matrix, Math.max(w, h));
    const fill = paint || colour;
    return `<path${fill ? ` fill="${fill}"` : ''} d="${d}"/>`;
  });
  if (icon.tile) {
    // A tile with a paler hill at its foot, like a stage floor.
    const [r, m] = [Math.round(w * 0.25), Math.round(w * 0.03)];
    const [side, foot] = [w - 2 * m, Math.round(h * 0.68)];
    paths.unshift(
      `<rect fill="${icon.tile}" x="${m}" y="${m}" width="${side}" height="${h - 2 * m}" rx="${r}"/>`,
      `<path fill="#fff" fill-opacity=".14" d="M${m} ${foot}q${side / 2}-${Math.round(h * 0.2)} ${side} 0V${h - m - r}` +
        `a${r} ${r} 0 0 1-${r} ${r}H${m + r}a${r} ${r} 0 0 1-${r}-${r}z"/>`,
    );
  }
  return { box, paths: paths.join('') };
}

const failures: string[] = [];
const attempt = (id: string, icon: Drawing) => {
  try {
    return draw(icon);
  } catch (error) {
    failures.push(`${id}: ${error instanceof Error ? error.message : error}`);
    return { box: [0, 0], paths: '' };
  }
};

const all = Object.assign({}, ...Object.values(icons.symbols)) as Record<string, Drawing>;
mkdirSync(sprite_folder, { recursive: true });
for (const [name, groups] of Object.entries(sprites)) {
  const symbols = groups
    .flatMap((group) => Object.entries(icons.symbols[group]!))
    .map(([id, entry]) => {
      const icon = entry.same ? { ...all[entry.same], ...entry } : entry;
      const { box, paths } = attempt(id, icon);
      return `<symbol id="${id}" viewBox="0 0 ${box.join(' ')}">${paths}</symbol>`;
    });
  writeFileSync(
    join(sprite_folder, `${name}.svg`),
    `<svg xmlns="http://www.w3.org/2000/svg">\n${symbols.join('\n')}\n</svg>\n`,
  );
}
for (const [group, images] of Object.entries(icons.images)) {
  const folder = join(here, '../..', image_folders[group]!);
  mkdirSync(folder, { recursive: true });
  for (const [name, icon] of Object.entries(images)) {
    const { box, paths } = attempt(`${group}/${name}`, icon);
    const [w, h] = box;
    writeFileSync(
      join(folder, `${name}.svg`),
      `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}" viewBox="0 0 ${w} ${h}">${paths}</svg>\n`,
    );
  }
}
if (failures.length) {
  console.error(`${failures.length} without an image:\n${failures.join('\n')}`);
  process.exit(1);
}
console.log(`${Object.keys(all).length} symbols, ${Object.values(icons.images).flatMap(Object.keys).length} images`);
