import { BlockVisibility } from '../interfaces.ts';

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

type Way = [dx: number, dy: number];

/** Lets a group come to its place from a point that lies `way` from it. */
export function glide(
  group: SVGGElement,
  [x, y]: Way,
  [dx, dy]: Way,
  duration: number,
  more: PropertyIndexedKeyframes = {},
) {
  if (prefers_stillness()) return;
  const transform = [`translate(${x + dx}px, ${y + dy}px)`, `translate(${x}px, ${y}px)`];
  group.animate({ transform, ...more }, { duration, easing: 'ease-out' });
}

export function show_visibility({ classList }: SVGGElement, visibility: BlockVisibility) {
  classList.toggle('blocklyBlockTranslucent', visibility === BlockVisibility.TRANSLUCENT);
  classList.toggle('blocklyBlockHidden', visibility === BlockVisibility.HIDDEN);
}
