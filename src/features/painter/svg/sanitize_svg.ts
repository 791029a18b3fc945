import { parse_svg, SVG_NAMESPACE } from '#app/utils/svg.ts';

const ACTIVE_ELEMENTS = /^(script|foreignObject|animate\w*|set|discard|handler|listener)$/i;
const OUTSIDE_CSS = /@import[^;]*;?|url\((?!\s*['"]?(?:#|data:))[^)]*\)/gi;

/** Reads an SVG and drops all that could run or fetch something. Throws when the text is not an SVG. */
export function parseSafeSvg(text: string): SVGSVGElement {
  const root = parse_svg(text);
  if (!(root instanceof SVGSVGElement) || root.querySelector('parsererror')) throw new Error('This is not an SVG.');
  for (const node of [root, ...root.querySelectorAll('*')]) {
    if (node.namespaceURI !== SVG_NAMESPACE || ACTIVE_ELEMENTS.test(node.localName)) {
      node.remove();
      continue;
    }
    if (node.localName === 'style') node.textContent = (node.textContent ?? '').replace(OUTSIDE_CSS, '');
    for (const attribute of [...node.attributes]) {
      const { localName, value } = attribute;
      // Old programs name no type, which browsers take for text or for an image.
      const isOutsideLink = localName === 'href' && !/^\s*(#|data:(image\/|;))/i.test(value);
      if (isOutsideLink || /^on/i.test(localName)) node.removeAttributeNode(attribute);
      else if (localName !== 'href' && /url\(/i.test(value)) attribute.value = value.replace(OUTSIDE_CSS, 'none');
    }
  }
  return root;
}

/**
 * Lays an SVG out where the browser can compute its styles and transforms, in a frame that may neither run nor fetch
 * anything. That also holds for what is spelled so oddly that `parseSafeSvg` lets it through.
 */
export function inSandbox<T>(svg: SVGSVGElement, read: (svg: SVGSVGElement) => T): T {
  const frame = document.createElement('iframe');
  frame.sandbox.add('allow-same-origin');
  frame.style.cssText = 'position: fixed; width: 300px; height: 150px; border: 0; visibility: hidden';
  document.body.append(frame);
  try {
    const page = frame.contentDocument;
    if (!page) throw new Error('The SVG cannot be laid out.');
    const policy = page.createElement('meta');
    policy.httpEquiv = 'Content-Security-Policy';
    policy.content = "default-src 'none'; style-src 'unsafe-inline'; img-src data:";
    page.head.append(policy);
    const copy = page.importNode(svg, true);
    page.body.append(copy);
    return read(copy);
  } finally {
    frame.remove();
  }
}
