/** Helpers for the page's own code about blocks, exported as `BU`. */
import type { Field } from './field.ts';
import type { DropdownOption } from './fields/dropdown_options.ts';
import { FieldNumber } from './fields/field_number.ts';
import { svg_element } from './svg.ts';
import type { Vec2 } from './vec2.ts';
import { BlockSvg } from './view.ts';
import { text_to_dom } from './xml_text.ts';

const is_object = (value: unknown): value is object =>
  (typeof value === 'object' && value !== null) || typeof value === 'function';

const is_plain = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

let ids_made = 0;

/** Functions stay the same functions. */
function clone_deep<T>(value: T): T {
  if (Array.isArray(value)) {
    return value.map(clone_deep) as T;
  }
  return is_plain(value)
    ? (Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, clone_deep(inner)])) as T)
    : value;
}

/** Options over their defaults. Keys that the defaults lack are dropped; without options the defaults themselves. */
function parse_attr_deep<T extends object>(defaults: T, overrides?: unknown): T {
  if (!overrides) {
    return defaults;
  }
  const result = clone_deep(defaults) as Record<string, unknown>;
  const given = overrides as Record<string, unknown>;
  for (const [key, standard] of Object.entries(defaults)) {
    const value = given[key];
    if (value !== undefined && value !== null) {
      result[key] = is_plain(standard) ? parse_attr_deep(standard, value) : value;
    }
  }
  return result as T;
}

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
    if (!element) {
      throw new Error(`No SVG element in "${markup.slice(0, 100)}"`);
    }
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

const array = {
  /** Removes the first such item; false when there is none. */
  remove<T>(list: T[], item: T) {
    const index = list.indexOf(item);
    if (index >= 0) {
      list.splice(index, 1);
    }
    return index >= 0;
  },
  /** Whether both are arrays of identical items. */
  equals: (a: unknown, b: unknown) =>
    Array.isArray(a) && Array.isArray(b) && a.length === b.length && a.every((item, index) => item === b[index]),
  shortest_string_length: (texts: string[]) => (texts.length === 0 ? 0 : Math.min(...texts.map((text) => text.length))),
};

export const BU = { base, dom, style, array };
