/** Scripts of projects before version 20 are XML. These build and find its elements. */
import { Plyk } from '#plyk';

const { gen_uid } = Plyk.utils;

let elements: Document | undefined;

export function element(
  tag: string,
  attributes: Record<string, string> = {},
  ...content: (Element | string)[]
): Element {
  elements ??= Plyk.xml.text_to_dom('<xml/>').ownerDocument;
  const made = elements.createElement(tag);
  for (const [name, value] of Object.entries(attributes)) made.setAttribute(name, value);
  made.append(...content);
  return made;
}

export const field = (name: string, text: string) => element('field', { name }, text);
export const value = (name: string, ...content: Element[]) => element('value', { name }, ...content);
const with_id = (type: string) => ({ type, id: gen_uid() });

export const number_shadow = () =>
  element(
    'shadow',
    with_id('math_number'),
    element('field', { name: 'NUM', constraints: '-Infinity,Infinity,0' }, '0'),
  );

/** A number as a block of its own, to lie over a menu. */
export const number_block = (number: string) =>
  element(
    'block',
    { ...with_id('shadow_number'), visible: 'visible' },
    value(
      'VALUE',
      element(
        'shadow',
        { ...with_id('math_number'), visible: 'visible' },
        element('field', { name: 'NUM', constraints: '-Infinity,Infinity,0,' }, number),
      ),
    ),
  );

/** A menu that another block can cover. */
export const menu_shadow = (type: string, field_name: string, chosen: string) =>
  element('shadow', { ...with_id(type), inline: 'true', visible: 'visible' }, field(field_name, chosen));

export function child(parent: Element, tag: string, name?: string): Element | undefined {
  for (let one = parent.firstElementChild; one; one = one.nextElementSibling) {
    if (one.tagName === tag && (name === undefined || one.getAttribute('name') === name)) return one;
  }
  return undefined;
}

export const field_text = (block: Element, name: string) => child(block, 'field', name)?.textContent ?? undefined;
