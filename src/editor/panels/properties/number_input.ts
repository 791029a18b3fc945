import { clamp, to_degrees } from '#app/utils/numbers.ts';
import { to_usual_width } from '#app/utils/texts.ts';

type Rules = {
  /** Stands for a text that holds no number. */
  fallback?: number;
  allow_minus?: boolean;
  min?: number;
  max?: number;
};

/** What a field shows, and the whole number in it: the text may be nothing yet, a minus, or have decimals. */
export type ParsedNumber = { text: string; number: number };

/** A Chinese keyboard has a full stop where others have the point. */
const NUMBER = /^\s*([+-]?\d*)([.,。]\d*)?/;

/**
 * Reads as much of a typed text as is a number; the wide digits of Chinese keyboards are digits, too. Decimals count for
 * nothing, but stay while one types: without its point, 2.5 would become 25.
 */
export function parse_number_input(typed: string, rules: Rules = {}): ParsedNumber {
  const { fallback = 0, allow_minus = true, min = -Infinity, max = Infinity } = rules;
  const [, whole = '', decimals = ''] = NUMBER.exec(to_usual_width(typed)) ?? [];
  const shown_decimals = decimals.replace(/^./, '.');
  const read = Number.parseInt(whole, 10);
  if (Number.isNaN(read)) return { text: (allow_minus && whole === '-' ? '-' : '') + shown_decimals, number: fallback };
  const number = clamp(read, min, max) || 0; // never a minus before 0
  return { text: number === (read || 0) ? number + shown_decimals : String(number), number };
}

export const radians_to_degrees = (radians: number) => Math.round(to_degrees(radians)) || 0;

/** The same direction, from -179 to 180. */
export function normalize_direction(degrees: number) {
  const rest = degrees % 360;
  return rest <= -180 ? rest + 360 : rest > 180 ? rest - 360 : rest || 0;
}
