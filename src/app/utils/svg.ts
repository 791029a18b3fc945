/** Reading SVGs of which nobody knows who wrote them. */
export const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
export const XLINK_NAMESPACE = 'http://www.w3.org/1999/xlink';

/** More copies than this would keep the page busy for many seconds. */
const MAX_COPIES = 100_000;

export const href_of = (node: Element) =>
  node.getAttribute('href') ?? node.getAttributeNS(XLINK_NAMESPACE, 'href') ?? '';

const parse = (text: string) => new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;

/** What is drawn once more wherever it is named. Patterns are drawn once, and a variable may stand for any of these. */
const DRAWING_PROPERTY = /^(mask|clip-path|marker|--)/;

/** The ids that declarations have drawn. They come as the browser has understood them, however they were written. */
const drawn_by_style = (style: CSSStyleDeclaration) =>
  Array.from(style)
    .filter((name) => DRAWING_PROPERTY.test(name))
    .flatMap((name) => [...style.getPropertyValue(name).matchAll(/url\(\s*['"]?#([^'")\s]+)/gi)])
    .map(([, id = '']) => id);

/** What these stand for depends on the rules around, or on the sheet's names for namespaces. */
const DEPENDS_ON_SHEET = /[&|]|:scope/;

/** For each element, the ids that the style sheets have drawn with it. */
function drawn_by_sheets(root: Element) {
  const drawn = new Map<Element, Set<string>>();
  const read = (rules: Iterable<CSSRule>) => {
    for (const rule of rules as Iterable<Partial<CSSStyleRule>>) {
      const ids = rule.style ? drawn_by_style(rule.style) : [];
      const { selectorText: selector = '&' } = rule;
      // To take all elements is on the safe side.
      const chosen = ids.length
        ? root.ownerDocument.querySelectorAll(DEPENDS_ON_SHEET.test(selector) ? '*' : selector)
        : [];
      for (const element of chosen) drawn.set(element, new Set([...(drawn.get(element) ?? []), ...ids]));
      if (rule.cssRules) read(rule.cssRules);
    }
  };
  for (const { textContent } of root.querySelectorAll('style')) {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(textContent ?? '');
    read(sheet.cssRules);
  }
  return drawn;
}

/** The ids of what is drawn once more wherever the element is, by itself. */
function* drawn_by(element: Element) {
  if (element.localName === 'use') yield href_of(element).trim().slice(1);
  for (const { name, value } of element.attributes) {
    if (!/url|\\/i.test(value) || (name !== 'style' && !DRAWING_PROPERTY.test(name))) continue;
    const { style } = document.createElement('i');
    style.cssText = name === 'style' ? value : `${name}:${value}`;
    yield* drawn_by_style(style);
  }
}

/** The root of an SVG that an element shows from a data URL. */
function embedded_svg(element: Element) {
  const [, encoding, data = ''] = /^\s*data:image\/svg\+xml([^,]*),(.*)/is.exec(href_of(element)) ?? [];
  if (encoding === undefined) return undefined;
  try {
    return parse(/;\s*base64/i.test(encoding) ? atob(data) : decodeURIComponent(data));
  } catch {
    // It is not drawn either.
    return undefined;
  }
}

/** A marker is drawn at each corner of a line, of which there are no more than numbers. */
const corners_of = (element: Element) =>
  `${element.getAttribute('d') ?? ''} ${element.getAttribute('points') ?? ''}`.match(/\d+/g)?.length || 1;

/**
 * How many elements are drawn. References to elements that hold references multiply: a small file can ask for millions
 * of copies.
 */
function count_drawn(root: Element): number {
  const elements = [root, ...root.querySelectorAll('*')];
  const by_sheets = drawn_by_sheets(root);
  const by_id = new Map(elements.toReversed().map((element) => [element.id, element]));
  const sizes = new Map<Element, number>();
  function size_of(element: Element): number {
    const known = sizes.get(element);
    if (known !== undefined) return known;
    // What refers to itself is not drawn.
    sizes.set(element, 0);
    const embedded = embedded_svg(element);
    let size = embedded ? 1 + count_drawn(embedded) : 1;
    for (const child of element.children) size += size_of(child);
    for (const id of [...drawn_by(element), ...(by_sheets.get(element) ?? [])]) {
      const target = id && by_id.get(id);
      if (target) size += size_of(target) * (target.localName === 'marker' ? corners_of(element) : 1);
    }
    sizes.set(element, size);
    return size;
  }
  return size_of(root);
}

/** Gives the root, and the text as browsers understand it. Throws for an SVG that the page would never finish drawing. */
export function read_svg(text: string) {
  let source = text;
  let root = parse(source);
  if (!root.namespaceURI) {
    // Old programs leave it out.
    source = text.replace(/<svg\b/, `<svg xmlns="${SVG_NAMESPACE}"`);
    root = parse(source);
  }
  if (count_drawn(root) - root.querySelectorAll('*').length > MAX_COPIES)
    throw new Error('The SVG repeats too many elements.');
  return { root, source };
}

/** Only these, or what may stand for them, are reasons to read an SVG before it is drawn, and most have none. */
const HAS_REFERENCES = /<(\w+:)?use\b|url\(|data:image\/svg|[&\\]/i;
const HAS_NAMESPACE = /\sxmlns\s*=\s*["']http:\/\/www\.w3\.org\/2000\/svg["']/;

/** The text with which every browser draws the SVG. Throws like `read_svg`. */
export const drawable_svg = (text: string) =>
  HAS_REFERENCES.test(text) || !HAS_NAMESPACE.test(text) ? read_svg(text).source : text;
