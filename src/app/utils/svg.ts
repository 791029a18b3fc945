/** SVG documents as the DOM has them. */
export const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
export const XLINK_NAMESPACE = 'http://www.w3.org/1999/xlink';

export const href_of = (node: Element) =>
  node.getAttribute('href') ?? node.getAttributeNS(XLINK_NAMESPACE, 'href') ?? '';

export const parse_svg = (text: string) => new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;
