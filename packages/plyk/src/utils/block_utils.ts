/** Helpers for the page's own code about blocks, exported as `BU`. */

import { svg_element } from '../drawing/svg.ts';
import { BlockSvg } from '../drawing/view.ts';
import type { DropdownOption } from '../fields/dropdown_options.ts';
import type { Field } from '../fields/field.ts';
import { FieldNumber } from '../fields/field_number.ts';
import { text_to_dom } from '../stored/xml_text.ts';
import { array } from './array.ts';
import { clone_deep, parse_attr_deep } from './records.ts';
import type { Vec2 } from './vec2.ts';

const is_object = (value: unknown): value is object =>
  (typeof value === 'object' && value !== null) || typeof value === 'function';

let ids_made = 0;

const has_kind =
  (kind: string) =>
  (field: Field | null | undefined): boolean =>
    field?.field_type === kind;

const base = {
  BrowserFeature: {
    TOUCH_ENABLED:
      'ontouchstart' in globalThis ||
      (typeof document !== 'undefined' && 'ontouchstart' in document.documentElement) ||
      (typeof navigator !== 'undefined' && navigator.maxTouchPoints > 0),
  },
  is_string: (value: unknown) => typeof value === 'string' || value instanceof String,
  is_func: (value: unknown) => typeof value === 'function',
  is_object,
  is_array: (value: unknown) => Array.isArray(value),
  is_nil: (value: unknown) => value === null || value === undefined,
  is_number: (value: unknown) => typeof value === 'number',
  /** The prefix and a number that no other call on this page gets. */
  unique_id(prefix: string) {
    ids_made += 1;
    return `${prefix}${ids_made}`;
  },
  clone_deep,
  parse_attr_deep,
  is_workspace_comment: (value: unknown) =>
    is_object(value) && 'element_type' in value && value.element_type === 'comment',
  /** Also true for kinds made from the number field. */
  is_field_number: (field: Field | null | undefined) => field instanceof FieldNumber || has_kind('FieldNumber')(field),
  is_field_dropdown: has_kind('FieldDropdown'),
  is_field_mutation: has_kind('FieldMutation'),
  is_field_text_input: has_kind('FieldTextInput'),
  is_field_default_value: has_kind('FieldDefaultValue'),
  /** An option written as a pair [text, value]. */
  is_old_dropdown_option: (option: DropdownOption | null | undefined) =>
    option !== null && option !== undefined && !('type' in option),
  /** A main workspace, not the one of a flyout. */
  is_workspace: (value: unknown) => is_object(value) && 'add_flyout' in value,
  is_block_svg: (value: unknown) => value instanceof BlockSvg,
};

const dom = {
  create_svg_element: svg_element,
  /** The first element of a markup text, as SVG. Attribute values may lack their quotes. */
  parse_to_SVG(markup: string): SVGElement {
    const template = document.createElement('template');
    template.innerHTML = `<svg>${markup}</svg>`;
    const element = template.content.firstElementChild?.firstElementChild;
    if (!element) throw new Error(`No SVG element in "${markup.slice(0, 100)}"`);
    return element as SVGElement;
  },
  xmlstr_to_dom: text_to_dom,
  clone_node: <T extends Node>(node: T, deep: boolean) => node.cloneNode(deep) as T,
  remove_node: (node: ChildNode) => node.remove(),
  remove_children: (element: ParentNode) => element.replaceChildren(),
  add_class: (element: Element, name: string) => element.classList.add(name),
  remove_class: (element: Element, name: string) => element.classList.remove(name),
  insert_after: (node: Node, reference: ChildNode) => reference.after(node),
  /** Place on the page. */
  get_page_offset(element: Element): Vec2 {
    const { left, top } = element.getBoundingClientRect();
    return [left + scrollX, top + scrollY];
  },
  get_viewport_size: () => ({ width: innerWidth, height: innerHeight }),
};

const style = {
  get_size(element: Element) {
    const { width, height } = element.getBoundingClientRect();
    return { width, height };
  },
  /** How far the page is scrolled. */
  get_viewport_page_offset: (): Vec2 => [scrollX, scrollY],
};

export const BU = { base, dom, style, array };
