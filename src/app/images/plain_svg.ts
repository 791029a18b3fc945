import { declared_size } from '../utils/image_size.ts';
import { href_of, SVG_NAMESPACE } from '../utils/svg.ts';

/** A drawing that keeps to these is drawn in a moment, whatever it shows. Letters count beside those of bitmaps. */
const MOST = { letters: 250_000, elements: 1000, stops: 100, text: 5000, pixels: 4_000_000, layers: 20 };
/** Of all bitmaps together. */
const MOST_BITMAP_PIXELS = 4096 ** 2;

const SHAPES = /^(path|rect|circle|ellipse|line|polyline|polygon)$/;
const OTHERS = /^(svg|g|defs|title|desc|metadata|linearGradient|radialGradient|stop|text|tspan|image|use)$/;
const EFFECTS = /filter|mask|clip-path|marker|dasharray|blend-mode|reflect|animation|transition/;
const NO_EFFECT = /^\s*(none|normal)?\s*$/;

/** A file says at its beginning how large its image is. */
const HEAD = 400_000;
const BITMAPS = /(["'])data:image\/(?!svg)[^"']*\1/g;

type Styled = Element & ElementCSSInlineStyle;

/** What the element itself says. To ask for the style of one without takes time. */
const own = (element: Styled, name: string) =>
  (element.hasAttribute('style') && element.style.getPropertyValue(name)) || element.getAttribute(name) || '';

const inherited = (element: Styled | null, name: string): string =>
  element ? own(element, name) || inherited(element.parentElement, name) : '';

const has_effect = (element: Styled) =>
  [...element.getAttributeNames(), ...Array.from(element.hasAttribute('style') ? element.style : [])].some(
    (name) => EFFECTS.test(name) && !NO_EFFECT.test(own(element, name)),
  );

const is_faded = (element: Styled) => !/^(1(\.0*)?|100%)?$/.test(own(element, 'opacity').trim());

/** It is faded by its colour, and needs no layer. */
function is_one_area(element: Styled) {
  const [fill, stroke] = [inherited(element, 'fill'), inherited(element, 'stroke')];
  return SHAPES.test(element.localName) && (fill === 'none' || !stroke || stroke === 'none');
}

function needs_layer(element: Styled) {
  if (/^(image|use)$/.test(element.localName)) return true;
  if (!is_faded(element) || is_one_area(element)) return false;
  const [only, ...others] = element.children as Iterable<Styled>;
  return !only || others.length > 0 || is_faded(only) || !is_one_area(only);
}

function pixels_of(image: Element) {
  const [, data] = /^\s*data:image\/(?!svg)[^,]*;base64,(.*)/s.exec(href_of(image)) ?? [];
  try {
    const head = atob((data ?? '').slice(0, HEAD));
    const size = declared_size(Uint8Array.from(head, (letter) => letter.charCodeAt(0)));
    return size ? size.width * size.height : Infinity;
  } catch {
    return Infinity;
  }
}

/** To read a long text takes time, and browsers complain of each event handler that the page's policy forbids. */
export const may_be_plain_svg = (text: string) =>
  (text.length <= MOST.letters || text.replace(BITMAPS, '').length <= MOST.letters) && !/\son\w+\s*=/i.test(text);

/** Whether an SVG has only shapes, texts and bitmaps, and no more of them than the page can draw in a moment. */
export function is_plain_svg(root: Element) {
  const elements = [root, ...root.querySelectorAll('*')].filter(({ namespaceURI }) => namespaceURI === SVG_NAMESPACE);
  const count = (name: string) => elements.filter(({ localName }) => localName === name).length;
  const images = elements.filter(({ localName }) => localName === 'image');
  const { width, height } = root as SVGSVGElement;
  return (
    elements.length <= MOST.elements &&
    count('stop') <= MOST.stops &&
    (root.textContent ?? '').length <= MOST.text &&
    width.baseVal.value * height.baseVal.value <= MOST.pixels &&
    elements.every(({ localName }) => SHAPES.test(localName) || OTHERS.test(localName)) &&
    elements.every(
      (element) => element.localName !== 'use' || images.some(({ id }) => `#${id}` === href_of(element)),
    ) &&
    !elements.some((element) => has_effect(element as Styled)) &&
    elements.filter((element) => needs_layer(element as Styled)).length <= MOST.layers &&
    images.reduce((sum, image) => sum + pixels_of(image), 0) <= MOST_BITMAP_PIXELS
  );
}
