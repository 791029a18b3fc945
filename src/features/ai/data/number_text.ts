/** Numbers in texts, as people and spreadsheets write them. */
import { to_usual_width } from '#app/utils/texts.ts';

const THOUSANDS = /^[-+]?[1-9]\d{0,2}([,.'\p{Zs}])\d{3}(?:\1\d{3})*(?!\d)/u;

/** "1,234.5", "1.234,5", "1 234,5" and "1234,5" with a decimal point alone. A lone point is never a separator. */
function with_decimal_point(text: string) {
  const [whole = '', separator] = THOUSANDS.exec(text) ?? [];
  const is_grouped = separator !== '.' || whole.split('.').length > 2 || /^,\d/.test(text.slice(whole.length));
  const plain = is_grouped ? whole.replace(/[,.'\p{Zs}]/gu, '') + text.slice(whole.length) : text;
  return plain.replace(/^([-+]?\d*),(?=\d)/, '$1.');
}

/** The number that a text begins with: 4 for "4kg". NaN for none, and for a date or a time. */
export function number_in_text(text: string) {
  const plain = with_decimal_point(to_usual_width(text).trim().replace('−', '-'));
  const [number = ''] = /^[-+]?(\d+\.?\d*|\.\d+)(e[-+]?\d+)?(?![-/:.]?\d)/i.exec(plain) ?? [];
  return Number.parseFloat(number);
}

/** What can be typed where a number is wanted. Only a finished text tells what its commas mean. */
export const keep_number_signs = (text: string) =>
  to_usual_width(text)
    .replace('。', '.')
    .replace(/[^\d.,e+-]|(?<![\d.])e|(?<!e)\+/gi, '');

/** The number that has been typed; nothing for a text that is none as a whole. */
export function typed_number(text: string): number | undefined {
  // Of "2 metres", typed key by key, "2e" is kept.
  const plain = with_decimal_point(text.replace(/e[+-]?$/i, ''));
  const number = Number(plain);
  return /^-?\d*\.?\d+(e[-+]?\d+)?$/i.test(plain) && Number.isFinite(number) ? number : undefined;
}
