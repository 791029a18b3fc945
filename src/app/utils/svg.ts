/** Reading SVGs of which nobody knows who wrote them. */
export const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
export const XLINK_NAMESPACE = 'http://www.w3.org/1999/xlink';

/** More copies than this would keep the page busy for many seconds. */
const MAX_COPIES = 100_000;

export const href_of = (node: Element) =>
  node.getAttribute('href') ?? node.getAttributeNS(XLINK_NAMESPACE, 'href') ?? '';

const parse = (text: string) => new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;

/** The ids of what is drawn once more wherever the element is. */
function* drawn_by(element: Element) {
  if (element.localName === 'use') yield href_of(element).trim().slice(1);
  for (const { name, value } of element.attributes) {
    const declaration = name === 'style' ? value : `${name}:${value}`;
    for (const [, id] of declaration.matchAll(/(?:mask|clip-path|marker[\w-]*)\s*:\s*url\(\s*['"]?#([^'")\s]+)/g))
      yield id;
  }
}

/** References to elements that hold references multiply: a small file can ask for millions of copies. */
function count_copies(root: Element) {
  const elements = [root, ...root.querySelectorAll('*')];
  const by_id = new Map(elements.toReversed().map((element) => [element.id, element]));
  const sizes = new Map<Element, number>();
  function size_of(element: Element): number {
    const known = sizes.get(element);
    if (known !== undefined) return known;
    // What refers to itself is not drawn.
    sizes.set(element, 0);
    const targets = [...drawn_by(element)].flatMap((id) => (id && by_id.get(id)) || []);
    const size = [...element.children, ...targets].reduce((sum, one) => sum + size_of(one), 1);
    sizes.set(element, size);
    return size;
  }
  return size_of(root) - elements.length;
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
  if (count_copies(root) > MAX_COPIES) throw new Error('The SVG repeats too many elements.');
  return { root, source };
}

/** Only these are reasons to read an SVG before it is drawn, and most have none. */
const HAS_REFERENCES = /<(\w+:)?use\b|url\(/;
const HAS_NAMESPACE = /\sxmlns\s*=\s*["']http:\/\/www\.w3\.org\/2000\/svg["']/;

/** The text with which every browser draws the SVG. Throws like `read_svg`. */
export const drawable_svg = (text: string) =>
  HAS_REFERENCES.test(text) || !HAS_NAMESPACE.test(text) ? read_svg(text).source : text;
