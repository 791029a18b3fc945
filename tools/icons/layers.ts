// Reads a drawing as filled areas, from the lowest to the highest.

import { readFileSync } from 'node:fs';
import initCanvasKit, { type Path } from 'canvaskit-wasm';

/** Without `paint`, a layer takes the colour around the icon. */
export type Layer = { paint?: string; isSecondTone: boolean; path: Path };
type Attributes = Record<string, string>;
type Shape = { tag: string; attributes: Attributes };

const kit = await initCanvasKit();

/** What a drawing shows, each shape with what its groups pass on to it. */
function readShapes(svg: string): Shape[] {
  const shapes: Shape[] = [];
  const groups: Attributes[] = [{ fill: 'currentColor', stroke: 'none' }];
  for (const [, close, tag = '', body = ''] of svg.replace(/<!--.*?-->/gs, '').matchAll(/<(\/?)([a-z]+)([^>]*)>/gi)) {
    const own = Object.fromEntries([...body.matchAll(/([\w-]+)="([^"]*)"/g)].map((pair) => pair.slice(1)));
    const attributes = { ...groups.at(-1), ...own };
    const isGroup = tag === 'svg' || tag === 'g';
    if (isGroup && close) groups.pop();
    else if (isGroup) groups.push(attributes);
    else if (!close && (attributes.fill !== 'none' || attributes.stroke !== 'none')) shapes.push({ tag, attributes });
  }
  return shapes;
}

function outline({ tag, attributes }: Shape): string {
  if (tag === 'path') return attributes.d ?? '';
  const n = (name: string) => Number(attributes[name] ?? 0);
  if (tag === 'rect') {
    const [x, y, w, h] = [n('x'), n('y'), n('width'), n('height')];
    const r = Math.min(n('rx'), w / 2, h / 2);
    const corner = (dx: number, dy: number) => (r ? `a${r} ${r} 0 0 1 ${dx} ${dy}` : '');
    return (
      `M${x + r} ${y}h${w - 2 * r}${corner(r, r)}v${h - 2 * r}${corner(-r, r)}` +
      `h${2 * r - w}${corner(-r, -r)}v${2 * r - h}${corner(r, -r)}Z`
    );
  }
  if (tag !== 'circle' && tag !== 'ellipse') throw new Error(`cannot draw a ${tag}`);
  const [rx, ry] = tag === 'circle' ? [n('r'), n('r')] : [n('rx'), n('ry')];
  return `M${n('cx') - rx} ${n('cy')}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0Z`;
}

function combine(one: Path, two: Path, operation: 'Union' | 'Difference'): Path {
  const path = kit.Path.MakeFromOp(one, two, kit.PathOp[operation]);
  if (!path) throw new Error('outlines could not be combined');
  return path;
}

/** What the fill and the line of a shape cover, with their colours. */
function readAreas(shape: Shape, line: number) {
  const {
    fill,
    stroke,
    'stroke-width': width = '2',
    'stroke-linecap': cap,
    'stroke-linejoin': join,
  } = shape.attributes;
  const path = kit.Path.MakeFromSVGString(outline(shape));
  if (!path) throw new Error(`unreadable ${shape.tag}`);
  const widened =
    stroke !== 'none' &&
    path.makeStroked({
      // The root's width of 2 stands for "the family's line"; other widths are meant as written.
      width: width === '2' ? line : Number(width),
      precision: 4,
      cap: cap === 'butt' ? kit.StrokeCap.Butt : kit.StrokeCap.Round,
      join: join === 'miter' ? kit.StrokeJoin.Miter : kit.StrokeJoin.Round,
    });
  return [
    ...(fill === 'none' ? [] : [{ colour: fill, area: combine(path, path, 'Union') }]),
    ...(widened ? [{ colour: stroke, area: combine(widened, widened, 'Union') }] : []),
  ];
}

/** Which elements of a drawing count, by position. */
export type Elements = {
  /** Those to draw; all without it. */
  parts?: number[];
  /** Those of the second tone. */
  second?: number[];
};

/** `line` is the family's line width on the 24 grid. */
export function readLayers(file: string, line: number, { parts, second }: Elements): Layer[] {
  const layers: Layer[] = [];
  for (const [position, shape] of readShapes(readFileSync(file, 'utf8')).entries()) {
    if (parts && !parts.includes(position)) continue;
    const isSecondTone = 'data-second' in shape.attributes || second?.includes(position) === true;
    for (const { colour, area } of readAreas(shape, line)) {
      const paint = colour === 'currentColor' ? undefined : colour;
      const last = isSecondTone
        ? layers.find((layer) => layer.isSecondTone)
        : layers.findLast((layer) => !layer.isSecondTone);
      if ('data-cut' in shape.attributes)
        for (const layer of layers) layer.path = combine(layer.path, area, 'Difference');
      else if (last && last.paint === paint) last.path = combine(last.path, area, 'Union');
      else if (isSecondTone) layers.unshift({ paint, isSecondTone, path: area });
      else layers.push({ paint, isSecondTone, path: area });
    }
  }
  return layers.filter(({ path }) => !path.isEmpty());
}
