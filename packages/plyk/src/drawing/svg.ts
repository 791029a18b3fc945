const SVG = 'http://www.w3.org/2000/svg';

/** Makes an SVG element with its attributes, at the end of a parent when there is one. */
export function svg_element<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  attributes: Record<string, string | number> = {},
  parent?: Element,
): SVGElementTagNameMap[Tag] {
  const element = document.createElementNS(SVG, tag);
  for (const name in attributes) element.setAttribute(name, String(attributes[name]));
  parent?.append(element);
  return element;
}

/** Whether the child (or the system) asked for no movement. */
export const prefers_stillness = () => matchMedia('(prefers-reduced-motion: reduce)').matches;
