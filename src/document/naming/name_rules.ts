import { get_intl } from '#app/i18n/intl.ts';
import { to_usual_width } from '#app/utils/texts.ts';

/**
 * The letters that names may hold, as a part of a pattern with the flag "u". Wide ones are among them: older projects have
 * such names. What is typed goes through `to_usual_width` first.
 */
export const LETTERS = String.raw`\p{Script=Latin}\u4E00-\u9FA5`;

const ALLOWED = new RegExp(String.raw`[${LETTERS}0-9()（）\-_\s]`, 'u');
const IDENTIFIER = new RegExp(`^[${LETTERS}][${LETTERS}0-9_]*$`, 'u');
const NO_PLAIN_NAME = new RegExp(String.raw`[^${LETTERS}0-9\s]`, 'gu');

type NameCheckResult = {
  /** The name to use. */
  name: string;
  /** Message id; absent when the name is accepted as typed. */
  notice_content?: string;
  /** "notice" when characters were only removed. */
  type: 'error' | 'notice';
};

/** Cleans the name of a project, scene, actor and the like. The caller shows the notice as a toast. */
export function check_name(typed: string, default_name: string): NameCheckResult {
  const fallback = default_name || get_intl().formatMessage({ id: 'name_error/default_name' });
  // Files of some computers are named in letters and accents apart.
  const trimmed = to_usual_width(typed).trim();
  if (!trimmed) return { name: fallback, notice_content: 'name_error/empty_error', type: 'error' };
  const name = strip_name_chars(trimmed, '.').trim();
  if (name === trimmed) return { name, type: 'error' };
  if (!name) return { name: fallback, notice_content: 'name_error/char_error', type: 'error' };
  return { name, notice_content: 'name_error/name_info', type: 'notice' };
}

/** The text without the characters that no name may hold; `extra_chars` are kept too. */
export const strip_name_chars = (text: string, extra_chars = '') =>
  [...text].filter((char) => ALLOWED.test(char) || extra_chars.includes(char)).join('');

/** Variables, lists, models and procedures: a letter first, then letters, digits and underscores. */
export const is_identifier_name = (text: string) => IDENTIFIER.test(text);

export const keep_cjk_alnum_space = (text: string) => to_usual_width(text).replace(NO_PLAIN_NAME, '');

/** "Cat" gives "Cat1", "Cat9" gives "Cat10"; with the separator "-", "Cat" gives "Cat-1". */
export function increment_name_number(name: string, separator = ''): string {
  const digits = /(?<!\d)\d+$/.exec(name)?.[0] ?? '';
  const start = name.slice(0, name.length - digits.length);
  if (!digits || !start.endsWith(separator)) return `${name}${separator}1`;
  return start + increment_number_text(digits);
}

/** Exact at any length, so that raising a number always gives a new name. */
export const increment_number_text = (digits: string) => String(BigInt(digits) + 1n);

/** Shortens a text for the title of a dialog. */
export function truncate_text(text: string, max_length: number): string {
  const chars = [...text];
  return chars.length <= max_length ? text : `${chars.slice(0, max_length - 1).join('')}…`;
}

/** Shortens the name of a sprite or group, but for the number that tells copies apart. */
export function truncate_name(name: string, max_length: number): string {
  const number = /\(\d{1,4}\)$/.exec(name)?.[0] ?? '';
  return truncate_text(name.slice(0, name.length - number.length), max_length - number.length) + number;
}
