import { load_undecoded } from './load_undecoded.ts';

/** SVG documents as the DOM has them. */
export const SVG_NAMESPACE = 'http://www.w3.org/2000/svg';
export const XLINK_NAMESPACE = 'http://www.w3.org/1999/xlink';

export const href_of = (node: Element) =>
  node.getAttribute('href') ?? node.getAttributeNS(XLINK_NAMESPACE, 'href') ?? '';

export const parse_svg = (text: string) => new DOMParser().parseFromString(text, 'image/svg+xml').documentElement;

/** A bitmap that is shown in another size than its own. */
export function svg_of_bitmap(url: string, { width, height }: { width: number; height: number }) {
  const image = `<image width="${width}" height="${height}" preserveAspectRatio="none" href="${url}"/>`;
  return `<svg xmlns="${SVG_NAMESPACE}" width="${width}" height="${height}">${image}</svg>`;
}

/** Much quicker than from a file. */
export const load_svg = (text: string) => load_undecoded(`data:image/svg+xml,${encodeURIComponent(text)}`);
