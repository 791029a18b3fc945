/** Images in menus. They are page elements that say what they show; the editor's menus draw them in their own way. */
import { SVG_NAMESPACE, XLINK_NAMESPACE } from '#app/utils/svg.ts';
import type { OptionIcon } from '#plyk';

export const IconId = {
  RedFlag: '#iconhongqix',
  GreenFlag: '#iconlvsex',
  BlueFlag: '#iconlansex',
  ADD: '#iconjiahao2x',
  MINUS: '#iconjianhao2x',
  MULTIPLY: '#iconchenghao2x',
  DIVIDE: '#iconchuhao2x',
  POWER: '#iconpingfang2x',
  EQ: '#icondengyu2x',
  NEQ: '#iconbudengyu2x',
  LT: '#iconxiaoyu2x',
  LTE: '#iconxiaoyudengyu2x',
  GT: '#icondayu2x',
  GTE: '#icondayudengyu2x',
  Group: '#iconwenjianjiafenge',
} as const;

/** Colours of the numbers and images in the menus of a category. */
export const BlockColor = {
  style: '#E76CEA',
  audio: '#A073FF',
  event: '#608FEE',
  sensing: '#77D657',
  clone: '#3FA1EF',
  midimusic: '#A073FF',
} as const;

type Attributes = Record<string, string | number>;

export function create_svg_element(tag: string, attributes: Attributes = {}, ...children: (Node | string)[]) {
  const element = document.createElementNS(SVG_NAMESPACE, tag);
  for (const [name, value] of Object.entries(attributes)) {
    if (name.startsWith('xlink:')) element.setAttributeNS(XLINK_NAMESPACE, name.slice('xlink:'.length), String(value));
    else element.setAttribute(name, String(value));
  }
  element.append(...children);
  return element;
}

/** Blocks ask for their options at every layout, menus draw them only when they open: the image waits until then. */
export function drawn_later(draw: () => SVGElement, size: Omit<OptionIcon, 'src'>): OptionIcon {
  let drawn: SVGElement | undefined;
  return {
    get src() {
      drawn ??= draw();
      return drawn;
    },
    ...size,
  };
}

/** The number of an entry. */
export const get_num_svg = (colour: string, index: number): OptionIcon =>
  drawn_later(
    () => {
      const look = {
        fill: colour,
        'font-weight': 900,
        'font-size': '12pt',
        'font-family': 'NotoSansCJKsc-Black,NotoSansCJKsc',
      };
      const text = create_svg_element('text', look, `${index}.`);
      const placed = create_svg_element('g', { transform: 'translate(4, 14)' }, text);
      return create_svg_element('g', { 'data-item-index': index }, placed);
    },
    { width: 4 + 8 * String(index).length + 4, height: 16, margin_right: 4 },
  );

/** The number that an entry carries; nothing for one without. */
export const get_entry_number = (icon: OptionIcon | undefined) =>
  (icon?.src instanceof Element && Number.parseInt(icon.src.getAttribute('data-item-index') ?? '', 10)) || undefined;

/** A symbol of the editor's icons. */
export const get_icon_svg = (icon_id: string, { color, size }: { color?: string; size?: number } = {}): OptionIcon =>
  drawn_later(
    () => {
      const use = create_svg_element('use', { 'xlink:href': icon_id });
      const icon = create_svg_element('svg', { class: 'icon', ...(color && { fill: color }) }, use);
      return create_svg_element('g', { 'data-icon-id': icon_id, ...(size && { 'data-icon-size': size }) }, icon);
    },
    size ? { width: size, height: size } : {},
  );
