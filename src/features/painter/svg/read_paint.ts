import { clamp } from '#app/utils/numbers.ts';
import { href_of } from '#app/utils/svg.ts';
import { paper } from '../geometry/paper_scope.ts';

export const toMatrix = (m: DOMMatrix | null | undefined) =>
  m ? new paper.Matrix(m.a, m.b, m.c, m.d, m.e, m.f) : new paper.Matrix();

export const listMatrix = (list: SVGAnimatedTransformList) =>
  [...list.baseVal].reduce((all, { matrix }) => all.append(toMatrix(matrix)), new paper.Matrix());

/** From the square of side 1 to an element's bounding box. */
export function boxMatrix(node: SVGGraphicsElement) {
  const { x, y, width, height } = node.getBBox();
  return new paper.Matrix(width || 1, 0, 0, height || 1, x, y);
}

/** The element that a style such as `url("#shade")` names. */
export function referenced(node: Element, value: string) {
  const id = value.match(/^url\(["']?[^#]*#([^"')]+)/)?.[1];
  return id ? node.ownerDocument.getElementById(id) : null;
}

/** Gives an item the fill and stroke that the browser has computed for its element, in the element's coordinates. */
export function readPaint(node: SVGGraphicsElement, style: CSSStyleDeclaration, item: paper.Item) {
  const strokeWidth = Number.parseFloat(style.strokeWidth);
  item.fillColor = node.localName === 'line' ? null : readColor(node, style.fill, Number(style.fillOpacity));
  item.fillRule = style.fillRule;
  item.strokeColor = strokeWidth > 0 ? readColor(node, style.stroke, Number(style.strokeOpacity)) : null;
  if (!item.strokeColor) return;
  item.set({
    strokeWidth,
    strokeCap: style.strokeLinecap,
    strokeJoin: style.strokeLinejoin,
    miterLimit: Number(style.strokeMiterlimit),
    dashArray: style.strokeDasharray === 'none' ? [] : style.strokeDasharray.split(',').map(Number.parseFloat),
    dashOffset: Number.parseFloat(style.strokeDashoffset),
    paintOrder: style.paintOrder.startsWith('stroke') ? 'stroke' : 'fill',
  });
}

function plainColor(value: string, opacity: number) {
  const color = new paper.Color(value);
  if (opacity < 1) color.alpha *= opacity;
  return color;
}

function readColor(node: SVGGraphicsElement, value: string, opacity: number): paper.Color | null {
  if (value.startsWith('rgb')) return plainColor(value, opacity);
  const server = referenced(node, value);
  if (server?.localName.endsWith('Gradient')) return readGradient(node, server, opacity);
  const fallback = value.match(/rgba?\([^)]*\)$/)?.[0];
  return fallback ? plainColor(fallback, opacity) : null;
}

function readGradient(node: SVGGraphicsElement, gradient: Element, opacity: number) {
  // A gradient takes what it lacks from the one it refers to.
  const chain = new Set([gradient]);
  for (const link of chain) chain.add(link.ownerDocument.getElementById(href_of(link).slice(1)) ?? link);
  const owner = (name: string) => [...chain].find((link) => link.hasAttribute(name)) as SVGGradientElement | undefined;

  const stopNodes = [...chain].map((link) => [...link.querySelectorAll('stop')]).find((list) => list.length > 0) ?? [];
  let offset = 0;
  const stops = stopNodes.map((stop) => {
    const { stopColor, stopOpacity } = getComputedStyle(stop);
    offset = clamp(offset, stop.offset.baseVal, 1);
    return new paper.GradientStop(plainColor(stopColor, Number(stopOpacity) * opacity), offset);
  });
  if (stops.length < 2) return stops[0]?.color ?? null;

  const isInBox = owner('gradientUnits')?.getAttribute('gradientUnits') !== 'userSpaceOnUse';
  const length = (name: string, fallback: number) => {
    const element = owner(name);
    const text = element?.getAttribute(name);
    if (!element || !text) return fallback;
    const given = (element as unknown as Record<string, SVGAnimatedLength | undefined>)[name];
    return isInBox || !given ? Number.parseFloat(text) / (text.includes('%') ? 100 : 1) : given.baseVal.value;
  };
  const radial = gradient.localName === 'radialGradient';
  const origin = radial ? [length('cx', 0.5), length('cy', 0.5)] : [length('x1', 0), length('y1', 0)];
  const [x = 0, y = 0] = origin;
  const color = new paper.Color({
    gradient: { stops, radial },
    origin,
    destination: radial ? [x + length('r', 0.5), y] : [length('x2', 1), length('y2', 0)],
    ...(radial && { highlight: [length('fx', x), length('fy', y)] }),
  });
  const matrix = isInBox ? boxMatrix(node) : new paper.Matrix();
  const transform = owner('gradientTransform')?.gradientTransform;
  // The library has this method, though its types do not say so.
  (color as paper.Color & { transform(matrix: paper.Matrix): void }).transform(
    transform ? matrix.append(listMatrix(transform)) : matrix,
  );
  return color;
}
