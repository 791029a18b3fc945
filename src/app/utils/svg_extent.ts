import { SVG_NAMESPACE } from './svg.ts';

/** However small the area of a filter or a mask is, it takes some time. */
const LEAST = 0.05;
/** To measure more shapes would take longer than it saves. */
const MOST_MEASURED = 1000;
const SHAPES = /^(path|rect|circle|ellipse|polygon|polyline|line|image)$/;
const GEOMETRY = ['d', 'points', 'x', 'y', 'width', 'height', 'cx', 'cy', 'r', 'rx', 'ry', 'x1', 'y1', 'x2', 'y2'];
/** Styles, and what moves, can give shapes another size than their attributes say. */
const RESIZED = /(?<![\w-])(transform|scale|zoom|width|height|d|r|rx|ry)\s*:|\\/i;
const MOVING = 'set, animate, animateTransform';

/** The size of a shape before it is transformed. A copy is measured: a document that is not shown has no sizes. */
function box_of(shape: Element) {
  const canvas = document.createElementNS(SVG_NAMESPACE, 'svg');
  canvas.style.cssText = 'position: fixed; visibility: hidden; contain: strict';
  const copy = document.createElementNS(SVG_NAMESPACE, shape.localName) as SVGGraphicsElement;
  for (const { name, value } of shape.attributes) {
    if (GEOMETRY.includes(name)) copy.setAttribute(name, value);
  }
  canvas.append(copy);
  document.body.append(canvas);
  const { width, height } = copy.getBBox();
  canvas.remove();
  return { width, height };
}

/** A length as it stands, or a part of the whole. */
function length_in(element: Element, name: string) {
  const text = element.getAttribute(name) ?? '120%';
  return Number.parseFloat(text) / (text.trim().endsWith('%') ? 100 : 1);
}

export function area_of_view(root: Element) {
  const [, , width, height] = (root.getAttribute('viewBox') ?? '').trim().split(/[\s,]+/);
  return Number(width ?? root.getAttribute('width')) * Number(height ?? root.getAttribute('height'));
}

/** Tells which part of the drawing (0 to 1) a filter or a mask works on for an element. All of it when that is uncertain. */
export function extent_reader(root: Element) {
  const view = area_of_view(root);
  const is_uncertain =
    !(view > 0) ||
    root.querySelector(MOVING) !== null ||
    [...root.querySelectorAll('style')].some(({ textContent }) => RESIZED.test(textContent ?? ''));

  let measured = 0;

  /** By how much the transforms around an element enlarge areas; infinite when that is uncertain. */
  function enlargement(element: Element): number {
    if (element === root) return 1;
    const { parentElement, localName } = element;
    const is_plain = SHAPES.test(localName) || /^(g|a|use|defs|clipPath)$/.test(localName);
    if (!parentElement || !is_plain || RESIZED.test(element.getAttribute('style') ?? '')) return Infinity;
    const transforms = element.hasAttribute('transform') ? (element as SVGGraphicsElement).transform.baseVal : [];
    return Array.from(transforms).reduce(
      (factor, { matrix: { a, b, c, d } }) => factor * Math.abs(a * d - b * c),
      enlargement(parentElement),
    );
  }

  const has_large_copies = !is_uncertain && [...root.querySelectorAll('use')].some((use) => enlargement(use) > 1.01);

  return (element: Element, effect: Element) => {
    if (is_uncertain || has_large_copies) return 1;
    const [width, height] = [length_in(effect, 'width'), length_in(effect, 'height')];
    const is_own_size = effect.getAttribute(`${effect.localName}Units`) === 'userSpaceOnUse';
    if (!is_own_size && (!SHAPES.test(element.localName) || ++measured > MOST_MEASURED)) return 1;
    const box = is_own_size ? { width: 1, height: 1 } : box_of(element);
    const share = (width * height * box.width * box.height * enlargement(element)) / view;
    return share < 1 ? Math.max(LEAST, share) : 1;
  };
}
