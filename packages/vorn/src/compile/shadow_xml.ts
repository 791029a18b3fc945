/*
 * Parses the XML texts that stored blocks carry. A shadow becomes a compiled block nested under
 * the block that owns the input, and a mutation yields a list of argument names. Both go through
 * `read_xml`, which gives undefined for text it cannot use; the callers then return undefined or
 * an empty list.
 */
import type { CompiledBlock, CompiledParam } from './compiled_entity.ts';
import { literal_param } from './literals.ts';
import { set_parent } from './tree.ts';

export type XmlParser = Pick<DOMParser, 'parseFromString'>;

/** The shadow that an input's text describes; nothing for an empty or a broken text. */
export function read_shadow(parser: XmlParser, text: string, parent: CompiledBlock): CompiledBlock | undefined {
  const root = read_xml(parser, text);
  return root && read_block(root, parent);
}

/** The names in a procedure's mutation, which older files hold instead of parameter blocks. */
export function read_argument_names(parser: XmlParser, mutation: string): string[] {
  const root = read_xml(parser, mutation);
  return children_named(root, 'arg').flatMap((element) => element.getAttribute('name') ?? []);
}

function read_xml(parser: XmlParser, text: string): Element | undefined {
  if (!text) return undefined;
  const parsed = parser.parseFromString(text, 'text/xml');
  // A DOMParser does not throw on malformed XML but returns a document with a `parsererror`
  // element in it.
  return parsed.getElementsByTagName('parsererror').length > 0 ? undefined : parsed.documentElement;
}

function read_block(element: Element, parent: CompiledBlock): CompiledBlock {
  const type = element.getAttribute('type') ?? '';
  const block: CompiledBlock = set_parent({ id: element.getAttribute('id') ?? '', type, params: {} }, parent);
  const params: [string, CompiledParam][] = children_named(element, 'field').map((field) => {
    const name = field.getAttribute('name') ?? '';
    return [name, literal_param(type, name, field.textContent ?? '')];
  });
  for (const value of children_named(element, 'value')) {
    // A real block wins; a `shadow` or `empty` element counts only where there is none.
    const held = children_named(value, 'block')[0] ?? children_named(value, 'shadow', 'empty')[0];
    if (held) params.push([value.getAttribute('name') ?? '', read_block(held, block)]);
  }
  block.params = Object.fromEntries(params);
  return block;
}

function children_named(element: Element | undefined, ...names: string[]): Element[] {
  // Direct children only, as a deeper search would mix in the fields of nested blocks.
  return Array.from(element?.children ?? []).filter((child) => names.includes(child.tagName));
}
