import { text_of } from './values.ts';

/** The characters of a text, by position. An emoji is one, though it is stored as two. */
export const characters_of = (text: string) => (/[\ud800-\udbff]/.test(text) ? [...text] : text);

/** The characters from `first` to `last`, counted from 1; reversed when `last` comes before `first`. */
export function select_text(value: unknown, first: unknown, last: unknown): string {
  const text = characters_of(text_to_cut(value));
  const start = text_index(first);
  const end = text_index(last);
  if (start <= end - 1) return [...text.slice(Math.max(start - 1, 0), Math.max(end, 0))].join('');
  // Before the first character and after the last one there is nothing: 1 to 0, or 6 to 5 of "hello".
  if (end === start - 1 && (end === 0 || end === text.length)) return '';
  return [...text.slice(Math.max(end - 1, 0), Math.max(start, 0))].reverse().join('');
}

/** One character, counted from 1; the empty text where there is none. */
export function select_character(value: unknown, position: unknown): string {
  return characters_of(text_to_cut(value))[text_index(position) - 1] ?? '';
}

function text_to_cut(value: unknown): string {
  return Array.isArray(value) ? `[${value}]` : text_of(value);
}

/** The whole number that a value names as a position in a text, or NaN. */
function text_index(value: unknown): number {
  if (typeof value === 'number') return Math.floor(value);
  if (Array.isArray(value)) {
    return value.length === 1 ? Number.parseInt(text_of(value[0]).replace(/["']/g, ''), 10) : Number.NaN;
  }
  if (value === '' || typeof value === 'boolean') return Number(value);
  return Number.parseInt(text_of(value), 10);
}

export function split_text(value: unknown, separator: unknown): string[] {
  if (Array.isArray(value)) throw new TypeError('A list cannot be split.');
  const text = text_of(value);
  const between = text_of(separator);
  return between === '' ? [...text] : text.split(between);
}
