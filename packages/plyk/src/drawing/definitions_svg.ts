import { svg_element } from './svg.ts';
import { shared_colours } from './theme.ts';

const parse = (markup: string) =>
  new DOMParser().parseFromString(`<svg xmlns="http://www.w3.org/2000/svg">${markup}</svg>`, 'image/svg+xml')
    .documentElement.children;

/**
 * White gap, ring and soft glow round what runs. The hard red ring of what failed lies inside its edge: the block below
 * would hide a part of it.
 */
const FILTERS = `
<filter id="blocklySelectedFilter" x="-20%" y="-60%" width="140%" height="220%">
  <feMorphology in="SourceAlpha" operator="dilate" radius="2" result="a"/>
  <feMorphology in="SourceAlpha" operator="dilate" radius="4" result="b"/>
  <feGaussianBlur in="b" stdDeviation="5" result="c"/>
  <feFlood flood-color="${shared_colours.running}"/><feComposite in2="c" operator="in" result="glow"/>
  <feFlood flood-color="#ffc44d"/><feComposite in2="b" operator="in" result="ring"/>
  <feFlood flood-color="#fff"/><feComposite in2="a" operator="in" result="gap"/>
  <feMerge><feMergeNode in="glow"/><feMergeNode in="ring"/><feMergeNode in="gap"/><feMergeNode in="SourceGraphic"/>
  </feMerge>
</filter>
<filter id="blocklyErrorFilter" x="-20%" y="-40%" width="140%" height="180%">
  <feMorphology in="SourceAlpha" operator="erode" radius="3" result="a"/>
  <feMorphology in="SourceAlpha" operator="erode" radius="5" result="b"/>
  <feFlood flood-color="#fff"/><feComposite in2="a" operator="in"/><feComposite in2="b" operator="out" result="gap"/>
  <feFlood flood-color="${shared_colours.error}"/><feComposite in2="SourceAlpha" operator="in"/>
  <feComposite in2="a" operator="out" result="ring"/>
  <feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="gap"/><feMergeNode in="ring"/></feMerge>
</filter>`;

const STRIPES = (id: string) => `
<pattern id="${id}" width="8" height="8" patternUnits="userSpaceOnUse" patternTransform="rotate(45)">
  <rect width="8" height="8" fill="${shared_colours.disabled}"/>
  <rect width="4" height="8" fill="${shared_colours.disabled_stripe}"/>
</pattern>`;

/**
 * Puts the filters into the page, once. WebKit draws nothing of a block whose filter also stands, under the same id, in a
 * hidden drawing, such as a closed flyout.
 */
export function install_filters() {
  const id = 'blockly_filters';
  if (document.getElementById(id)) return;
  const svg = svg_element('svg', { id, width: 0, height: 0, style: 'position: absolute' }, document.body);
  svg.append(...parse(FILTERS));
}

/** What the blocks of one workspace refer to by id. */
export function make_defs(svg: SVGSVGElement, disabled_pattern_id: string) {
  const defs = svg_element('defs', {}, svg);
  defs.append(...parse(STRIPES(disabled_pattern_id)));
  return defs;
}
