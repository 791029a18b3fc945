/** Images that an SVG has within it, as data URLs. */
import { declared_size } from './image_size.ts';
import { href_of } from './svg.ts';

/** A file says at its beginning how large its image is. */
const HEAD = 400_000;

const to_byte = (_: string, hex: string) => String.fromCharCode(Number.parseInt(hex, 16));

function embedded_data(element: Element) {
  const [, type, data = ''] = /^\s*data:([^,]*),(.*)/is.exec(element.getAttribute('src') ?? href_of(element)) ?? [];
  return type === undefined
    ? undefined
    : { is_svg: /^image\/svg\+xml/i.test(type), is_base64: /;\s*base64/i.test(type), data };
}

export function embedded_svg(element: Element) {
  const embedded = embedded_data(element);
  if (!embedded?.is_svg) return undefined;
  try {
    return embedded.is_base64 ? atob(embedded.data) : decodeURIComponent(embedded.data);
  } catch {
    // It is not drawn either.
    return undefined;
  }
}

/** How many pixels a bitmap within an SVG has. */
export function embedded_pixels(element: Element) {
  const embedded = embedded_data(element);
  if (!embedded || embedded.is_svg) return 0;
  const head = embedded.data.slice(0, HEAD).replace(/%([\da-f]{2})/gi, to_byte);
  try {
    const letters = head.replace(/\s/g, '');
    const bytes = embedded.is_base64 ? atob(letters.slice(0, letters.length & ~3)) : head;
    const size = declared_size(Uint8Array.from(bytes, (letter) => letter.charCodeAt(0)));
    return size ? size.width * size.height : 0;
  } catch {
    return 0;
  }
}
