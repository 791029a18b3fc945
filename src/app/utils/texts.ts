const XML_SIGNS: Record<string, string> = { '<': '&lt;', '>': '&gt;', '&': '&amp;', "'": '&apos;', '"': '&quot;' };

export const escape_xml = (text: string) => text.replace(/[<>&'"]/g, (sign) => XML_SIGNS[sign] ?? sign);

export const two_digits = (number: number) => String(number).padStart(2, '0');

/** 255, 120 and 41 are "ff7829". */
export const hex_digits = (bytes: number[]) => bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('');

/** 125 seconds are "02:05"; a negative time has no text. */
export function format_mm_ss(seconds: number) {
  const whole = Math.round(seconds);
  if (whole < 0) return '';
  return `${two_digits(Math.floor(whole / 60))}:${two_digits(whole % 60)}`;
}

export const percent_text = (part: number, whole: number, digits: number) => ((part / whole) * 100).toFixed(digits);

/** The number that a text spells in decimal digits, else the value as it is. No file can hold an infinite one. */
export function parse_numeric_text(value: unknown) {
  if (typeof value !== 'string' || value.startsWith('0x') || !value.trim()) return value;
  const number = Number(value);
  return Number.isFinite(number) ? number : value;
}

/**
 * Whether a text is a code, such as a phone's or a card's, whose digits a number would not keep. A count may be typed as it
 * stands on a clock or a scoreboard: 05, 007 or 0000.
 */
export const is_digit_code = (text: string) =>
  /^\s*0\d+e/i.test(text) || (/^\s*[-+]?(0\d{3,}\s*$|\d{16})/.test(text) && Number(text) !== 0);

/**
 * What `read` makes of a typed text. A number may have the wide digits of Chinese keyboards; any other text keeps its
 * signs.
 */
export function read_typed<Value>(typed: string, read: (text: string) => Value) {
  const value = read(to_usual_width(typed));
  return typeof value === 'number' ? value : read(typed);
}

/** The items of a list, which may stand in a record. */
function items_of(value: unknown): unknown[] | undefined {
  const list = Array.isArray(value) ? value : (value as { list?: unknown } | null | undefined)?.list;
  return Array.isArray(list) ? list : undefined;
}

/** Writes lists inside a list as "[a,b]". One that contains itself has no such text and becomes the placeholder. */
export function list_to_texts(items: unknown[], placeholder: string): unknown[] {
  const write = (item: unknown, inside: unknown[]): unknown => {
    const list = items_of(item);
    if (!list) return item;
    if (inside.includes(list)) throw new RangeError('a list contains itself');
    return `[${list.map((part) => write(part, [...inside, list])).join(',')}]`;
  };
  return items.map((item) => {
    try {
      return write(item, [items]);
    } catch {
      return placeholder;
    }
  });
}

export const unescape_xml = (text: string) =>
  text.replace(/&\w+;/g, (entity) => Object.keys(XML_SIGNS).find((sign) => XML_SIGNS[sign] === entity) ?? entity);

/** The usual forms of the wide letters, digits and signs that Chinese keyboards type. Brackets are meant wide. */
export const to_usual_width = (text: string) =>
  text.normalize().replace(/[！-～　]/g, (char) => ('（）'.includes(char) ? char : char.normalize('NFKC')));
