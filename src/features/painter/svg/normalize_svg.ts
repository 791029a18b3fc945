import { href_of, SVG_NAMESPACE } from '#app/utils/svg.ts';

/** `use` elements that refer to each other multiply: a small file could ask for millions of copies. */
const MAX_COPIED_ELEMENTS = 20_000;
/** Of all outlines, when they are written out. A file that is longer itself may have as many. */
const MAX_LETTERS = 1_000_000;

/**
 * Gives the root a size in pixels, from its own or from its view box; without both, that of its content, or of what
 * browsers, and so the stage, show of it. Needs a laid-out SVG.
 */
export function fixSize(svg: SVGSVGElement, isShown: boolean) {
  const given = (name: 'width' | 'height') =>
    /^\s*[\d.][^%]*$/.test(svg.getAttribute(name) ?? '') ? svg[name].baseVal.value : 0;
  let [width, height] = [given('width'), given('height')];
  if (!width || !height) {
    const hasBox = Boolean(svg.viewBox.baseVal?.width);
    if (!hasBox) {
      const content = isShown ? { x: 0, y: 0, width: width || 300, height: height || 150 } : svg.getBBox();
      svg.setAttribute('viewBox', `${content.x} ${content.y} ${content.width || 1} ${content.height || 1}`);
    }
    const box = svg.viewBox.baseVal;
    // As large as they show it.
    if (hasBox && svg.getAttribute('preserveAspectRatio') === 'none') [width, height] = [300, 150];
    else if (hasBox && !width && !height) width = Math.min(300, (150 * box.width) / box.height);
    width ||= height ? (height * box.width) / box.height : box.width;
    height ||= (width * box.height) / box.width;
  }
  for (const [name, length] of Object.entries({ width, height })) {
    svg.setAttribute(name, String(length));
    svg.style.setProperty(name, `${length}px`, 'important');
  }
  return { width, height };
}

/** Replaces each `use` by a copy of what it refers to, whose styles can then be read where they apply. */
export function expandUses(svg: SVGSVGElement) {
  let copied = 0;
  for (let use = svg.querySelector('use'); use; use = svg.querySelector('use')) {
    const target = svg.getElementById(href_of(use).trim().slice(1));
    if (!target || target.contains(use)) {
      use.remove();
      continue;
    }
    copied += 1 + target.querySelectorAll('*').length;
    if (copied > MAX_COPIED_ELEMENTS) throw new Error('The SVG repeats too many elements.');
    use.replaceWith(instantiate(use, target));
  }
}

/** Throws for an SVG that has become far longer than its file by copies, or by what its beginning declares. */
export function checkLength(svg: SVGSVGElement, fileLength: number) {
  const outlines = [...svg.querySelectorAll('[d], [points]')];
  const letters = outlines.reduce(
    (sum, node) => sum + (node.getAttribute('d') ?? node.getAttribute('points') ?? '').length,
    0,
  );
  if (letters > Math.max(MAX_LETTERS, fileLength)) throw new Error('The SVG repeats too many lines.');
}

function instantiate(use: SVGUseElement, target: Element) {
  const create = (name: string, source: Element, except: RegExp) => {
    const node = use.ownerDocument.createElementNS(SVG_NAMESPACE, name);
    for (const attribute of source.attributes) {
      if (!except.test(attribute.localName)) node.setAttributeNode(attribute.cloneNode() as Attr);
    }
    return node;
  };
  const isViewport = target.localName === 'symbol' || target.localName === 'svg';
  const copy = create(isViewport ? 'svg' : target.localName, target, /^id$/);
  copy.append(...target.cloneNode(true).childNodes);
  // The painter's own images have their size on the `use`.
  if (isViewport || use.getAttribute('useFrom') === 'TavlonPainter') {
    for (const name of ['width', 'height', 'preserveAspectRatio']) {
      const value = use.getAttribute(name);
      if (value) copy.setAttribute(name, value);
    }
  }
  const group = create('g', use, /^(href|x|y|width|height)$/);
  const shift = `translate(${use.x.baseVal.value} ${use.y.baseVal.value})`;
  group.setAttribute('transform', `${use.getAttribute('transform') ?? ''} ${shift}`);
  group.append(copy);
  return group;
}
