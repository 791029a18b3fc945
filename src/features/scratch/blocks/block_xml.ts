/** The blocks that the converters give, and their XML. */
import { escape_xml } from '#app/utils/texts.ts';
import { EMPTY_CONDITION } from '#blocks/definitions/building/arguments.ts';
import type { Point } from '#document/project_document.ts';

/** A value input: the XML of its shadow, and the reporter that covers it. */
export type Socket = { shadow: string; block?: Written };

/** By name: a text or number is a field, a list of blocks is a statement input. */
export type Parts = Record<string, string | number | Socket | Written[]>;

/** `rows` is how many lines high it stands as a statement. */
export type Written = { type: string; content: string; rows: number };

export const rows_of = (stack: Written[]) => stack.reduce((sum, { rows }) => sum + rows, 0);

/** XML has no way to write control characters. */
const escaped = (text: string | number) =>
  escape_xml(String(text).replace(/(?![\t\n\r])[\p{Cc}\p{Cs}\uFFFE\uFFFF]/gu, ''));

export function element(tag: string, attributes: Record<string, string | number>, content = '') {
  const written = Object.entries(attributes).map(([name, value]) => ` ${name}="${escaped(value)}"`);
  return `<${tag}${written.join('')}>${content}</${tag}>`;
}

/** The blocks below the first stand side by side in its `next`: a long script would nest deeper than parsers allow. */
export function stack_xml([first, ...rest]: Written[], position?: Point): string {
  if (!first) return '';
  const next = rest.length > 0 ? element('next', {}, rest.map((below) => stack_xml([below])).join('')) : '';
  return element('block', { type: first.type, ...position }, first.content + next);
}

function part_xml([name, part]: [string, Parts[string]]) {
  if (typeof part !== 'object') return element('field', { name }, escaped(part));
  if (Array.isArray(part)) return element('statement', { name }, stack_xml(part));
  return element('value', { name }, part.shadow + stack_xml(part.block ? [part.block] : []));
}

export const block = (type: string, parts: Parts = {}, mutation = ''): Written => ({
  type,
  content: mutation + Object.entries(parts).map(part_xml).join(''),
  // A statement input ends with a bar, and is open also when it is empty.
  rows: Object.values(parts).reduce<number>(
    (sum, part) => (Array.isArray(part) ? sum + (rows_of(part) || 1) + 1 : sum),
    1,
  ),
});

export const socket = (shadow_type: string, fields: Parts, reporter?: Written): Socket => ({
  shadow: element('shadow', { type: shadow_type }, block(shadow_type, fields).content),
  block: reporter,
});

export const number = (NUM: number, reporter?: Written) => socket('math_number', { NUM }, reporter);
export const condition = (reporter?: Written): Socket => ({ shadow: EMPTY_CONDITION, block: reporter });

/** A socket that holds a reporter, over a number 0. */
export const holding = (reporter: Written) => number(0, reporter);

export const arithmetic = (A: Socket, OP: string, B: Socket) => block('math_arithmetic', { A, OP, B });
export const compare = (A: Socket, OP: string, B: Socket) => block('logic_compare', { A, OP, B });
