import { declared_size } from '../utils/image_size.ts';
import { href_of, parse_svg, SVG_NAMESPACE } from '../utils/svg.ts';

/** A drawing that keeps to these is drawn in a moment, whatever it shows. Letters count beside those of bitmaps. */
const MOST = { letters: 250_000, comments: 1000, elements: 1000, stops: 100, text: 5000, layers: 20, matches: 500_000 };
/** Of all bitmaps together. */
const MOST_BITMAP_PIXELS = 4096 ** 2;

const SHAPES = /^(path|rect|circle|ellipse|line|polyline|polygon)$/;
const OTHERS =
  /^(svg|g|a|switch|defs|style|title|desc|metadata|linearGradient|radialGradient|stop|text|tspan|image|use|flow\w+)$/;
/** Many programs write some that nothing refers to: these and what they hold are not drawn. */
const TEMPLATES = 'clipPath, filter, marker, mask, pattern, symbol';
const IN_TEMPLATES = /^(clipPath|filter|fe[A-Z]\w+|marker|mask|pattern|symbol)$/;
/** Properties, but not the attributes of templates, which have capitals, nor a program's own data. */
const EFFECTS =
  /^(?!data-)[a-z-]*(filter|mask|clip-path|marker|dasharray|blend-mode|reflect|animation|transition)[a-z-]*$/;
const NO_EFFECT = /^\s*(none|normal)?\s*$/;

/** A file says at its beginning how large its image is. */
const HEAD = 400_000;
const BITMAPS = /(["'])data:image\/(?!svg)[^"']*\1/g;

/** Elements of other programs have no style. */
type Styled = Element & Partial<ElementCSSInlineStyle>;

/** What the element itself says. To ask for the style of one without takes time. */
const own = (element: Styled, name: string) =>
  (element.hasAttribute('style') && element.style?.getPropertyValue(name)) || element.getAttribute(name) || '';

const inherited = (element: Styled | null, name: string): string =>
  element ? own(element, name) || inherited(element.parentElement, name) : '';

const effects_of = (element: Styled, effects = EFFECTS) =>
  [...element.getAttributeNames(), ...Array.from((element.hasAttribute('style') && element.style) || [])].filter(
    (name) => effects.test(name) && !NO_EFFECT.test(own(element, name)),
  );

const target_of = (element: Element, reference: string) =>
  element.ownerDocument.getElementById(reference.trim().slice(1));

/** The clip path of an element, if it is made of shapes alone, as the painter writes it. */
function clip_of(element: Styled) {
  const [, reference = ''] = /^\s*url\(["']?(#[^%\\"')]+)["']?\)\s*$/.exec(own(element, 'clip-path')) ?? [];
  const clip = target_of(element, reference);
  const is_shape = (one: Element) => SHAPES.test(one.localName) && effects_of(one).length === 0;
  return clip?.matches('clipPath') && effects_of(clip).length === 0 && [...clip.children].every(is_shape) ? clip : null;
}

const has_effect = (element: Styled) => effects_of(element).some((name) => name !== 'clip-path' || !clip_of(element));

function names_pattern(element: Element, value: string) {
  if (!/url|var|\\/i.test(value)) return false;
  const [, reference = ''] = /url\(["'\s]*(.*?)["'\s]*\)/i.exec(value) ?? [];
  // It may be written in a way that only browsers read.
  return !/^#[^%\\]+$/.test(reference) || target_of(element, reference)?.localName === 'pattern';
}

const has_pattern = (element: Styled) => ['fill', 'stroke'].some((name) => names_pattern(element, own(element, name)));

/** Drawing programs write style sheets of such rules. To match other selectors may take forever, too. */
const RULE = /([^{}]+)\{([^{}!]*)\}/g;
const PLAIN_SELECTOR = /^(\*|[a-z]\w*)?([.#][a-z_][\w-]*)*$/i;
const PLAIN_PROPERTY =
  /^(fill(-rule|-opacity)?|stroke(-width|-linecap|-linejoin|-miterlimit|-opacity)?|stop-color|stop-opacity|opacity|clip-rule|font(-\w+)?|text-anchor)$/;

/** Writes what the style sheets say into the attributes of the elements. Tells whether that is all that they do. */
function inline_sheets(root: Element) {
  const sheets = [...root.querySelectorAll('style')].map(({ textContent }) => textContent ?? '').join('\n');
  const text = sheets.replace(/\/\*.*?\*\//gs, '');
  const rules = [...text.matchAll(RULE)].map(([, selectors = '', style = '']) => ({
    selectors: selectors.split(',').map((selector) => selector.trim()),
    declarations: style.split(';').filter((declaration) => declaration.trim()),
  }));
  const follow = (selectors: string[], declarations: string[]) => {
    const pairs = declarations.map((declaration) => {
      const [, name = '', value = ''] = /^\s*([\w-]+)\s*:\s*(.*?)\s*$/s.exec(declaration) ?? [];
      return [name, value] as const;
    });
    // Another rule may count more, so none makes an element quicker to draw.
    const slower = new Map(
      pairs.filter(([name, value]) => /^(fill|stroke|opacity)$/.test(name) && !/^(none|1)$/.test(value)),
    );
    if (slower.size > 0)
      for (const element of root.querySelectorAll(selectors.join()))
        for (const [name, value] of slower) element.setAttribute(name, value);
    return pairs.every(([name, value]) => PLAIN_PROPERTY.test(name) && !names_pattern(root, value));
  };
  const count = rules.reduce((sum, { selectors }) => sum + selectors.length, 0);
  return (
    !text.replace(RULE, '').trim() &&
    count * root.querySelectorAll('*').length <= MOST.matches &&
    rules.every(
      ({ selectors, declarations }) =>
        selectors.every((selector) => selector && PLAIN_SELECTOR.test(selector)) && follow(selectors, declarations),
    )
  );
}

const is_faded = (element: Styled) => !/^(1(\.0*)?|100%)?$/.test(own(element, 'opacity').trim());

/** It is faded by its colour, and needs no layer. */
function is_one_area(element: Styled) {
  const [fill, stroke] = [inherited(element, 'fill'), inherited(element, 'stroke')];
  return SHAPES.test(element.localName) && (fill === 'none' || !stroke || stroke === 'none');
}

function needs_layer(element: Styled) {
  if (element.localName === 'image' || clip_of(element)) return true;
  if (!is_faded(element) || is_one_area(element)) return false;
  const [only, ...others] = element.children as Iterable<Styled>;
  return !only || others.length > 0 || is_faded(only) || !is_one_area(only);
}

/** Adds up the weights of all that is drawn, copies and clip paths included. A copy of itself has no end. */
function weigh_drawn(root: Element, weight: (element: Styled) => number) {
  const sums = new Map<Element, number>();
  function sum_of(element: Element): number {
    const known = sums.get(element);
    if (known !== undefined) return known;
    sums.set(element, Infinity);
    const copied = element.localName === 'use' && target_of(element, href_of(element));
    const parts = [...element.children, copied, clip_of(element)].filter((part) => !!part);
    const sum = parts.reduce((total, part) => total + sum_of(part), weight(element as Styled));
    sums.set(element, sum);
    return sum;
  }
  return sum_of(root);
}

/** Of the outlines and texts that are drawn. */
const letters_drawn = (root: Element) =>
  weigh_drawn(root, (one) => {
    const text = one.localName === 'text' ? one.textContent : '';
    return own(one, 'd').length + own(one, 'points').length + (text ?? '').length;
  });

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

export const without_bitmaps = (text: string) => text.replace(BITMAPS, '""');

/** Without markup in their text: in a comment, it could hide another that follows. */
const ENTITIES = /<!ENTITY\s+([\w:.-]+)\s+("[^"<]*"|'[^'<]*')\s*>/g;
const ATTRIBUTES = /<!ATTLIST("[^"]*"|'[^']*'|[^"'<>])*>/g;

/**
 * What the beginning of a file adds to it: texts where it names them, and attributes of each element. Drawing programs
 * shorten it so, but a few kilobytes can stand for gigabytes.
 */
function letters_declared(text: string) {
  if (!/<!(ENTITY|ATTLIST)/.test(text)) return 0;
  const lengths = new Map<string, number>();
  for (const [, name = '', value = ''] of text.matchAll(ENTITIES))
    lengths.set(name, Math.max(lengths.get(name) ?? 0, /[&%]/.test(value) ? Infinity : value.length));
  const attributes = (text.match(ATTRIBUTES) ?? []).join('');
  const content = text.replace(ENTITIES, '').replace(ATTRIBUTES, '');
  if (attributes.includes('&') || /<!(ENTITY|ATTLIST)/.test(content)) return Infinity;
  const names = content.matchAll(/&(?!(?:amp|lt|gt|quot|apos);)([\w:.-]+);/g);
  const elements = content.match(/<\w/g) ?? [];
  return [...names].reduce(
    (sum, [, name = '']) => sum + (lengths.get(name) ?? Infinity),
    attributes.length * elements.length,
  );
}

/** With processing instructions. For each that stands beside the root, browsers look through all others. */
const count_comments = (text: string) => (text.match(/<[!?]/g) ?? []).length;

/** To read a long text takes time, and browsers complain of each event handler that the page's policy forbids. */
export function may_be_plain_svg(text: string) {
  const drawing = text.length <= MOST.letters ? text : without_bitmaps(text);
  return (
    drawing.length <= MOST.letters &&
    // What looks like a bitmap may hold some, too.
    count_comments(text) <= MOST.comments &&
    drawing.length + letters_declared(drawing) <= MOST.letters &&
    !/\son\w+\s*=|<\?xml-stylesheet/i.test(text)
  );
}

/** Programs keep data of their own there, which no browser draws. */
const is_private = (element: Element) =>
  element.localName === 'foreignObject' &&
  /^http:\/\/ns\.adobe\.com\//.test(element.getAttribute('requiredExtensions') ?? '');

const svg_elements = (root: Element) =>
  [root, ...root.querySelectorAll('*')].filter(({ namespaceURI }) => namespaceURI === SVG_NAMESPACE) as Styled[];

/** A page's elements bring styles and boxes of their own. */
const has_page = (root: Element) =>
  [...root.querySelectorAll('*')].some(({ namespaceURI }) => namespaceURI === 'http://www.w3.org/1999/xhtml');

/** Whether an SVG has only shapes, texts and bitmaps, and no more of them than the page can draw in a moment. */
export function is_plain_svg(text: string) {
  if (letters_declared(text) > MOST.letters) return false;
  const root = parse_svg(text);
  const all = svg_elements(root);
  if (all.length > MOST.elements) return false;
  const elements = all.filter((element) => !element.closest(TEMPLATES));
  const count = (name: string) => elements.filter(({ localName }) => localName === name).length;
  const uses = all.filter(({ localName }) => localName === 'use');
  const images = all.filter(({ localName }) => localName === 'image');
  return (
    count('stop') <= MOST.stops &&
    (root.textContent ?? '').length <= MOST.text &&
    inline_sheets(root) &&
    !has_page(root) &&
    all.every((one) => [SHAPES, OTHERS, IN_TEMPLATES].some((kind) => kind.test(one.localName)) || is_private(one)) &&
    !uses.some((one) => target_of(one, href_of(one))?.closest(TEMPLATES)) &&
    weigh_drawn(root, () => 1) <= MOST.elements &&
    letters_drawn(root) <= MOST.letters &&
    !elements.some((one) => has_effect(one) || has_pattern(one)) &&
    // A copy takes its outline from where it stands.
    weigh_drawn(root, (one) => Number(needs_layer(one) || (uses.length > 0 && is_faded(one)))) <= MOST.layers &&
    images.reduce((sum, image) => sum + pixels_of(image), 0) <= MOST_BITMAP_PIXELS
  );
}

/**
 * Whether an SVG of a few lines can take forever. Asked only where it cannot be tried out: what else is slow has a size to
 * match.
 */
export function is_explosive_svg(text: string) {
  if (letters_declared(text) > MOST.letters) return true;
  const root = parse_svg(text);
  const elements = svg_elements(root);
  const is_nested = (use: Element) => Boolean(target_of(use, href_of(use))?.matches('use, :has(use)'));
  return (
    has_page(root) ||
    elements.some(({ localName, textContent }) => localName === 'style' && /filter|mask|\\/.test(textContent ?? '')) ||
    elements.some((one) => one.localName === 'foreignObject' && !is_private(one)) ||
    elements.some((one) => one.localName === 'use' && is_nested(one)) ||
    elements.some((one) => one.localName === 'image' && pixels_of(one) > MOST_BITMAP_PIXELS) ||
    elements.some((one) => effects_of(one, /^[a-z-]*(filter|mask|reflect)[a-z-]*$/).length > 0 || has_pattern(one))
  );
}
