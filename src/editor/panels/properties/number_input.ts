import { clamp, to_degrees } from '#app/utils/numbers.ts';

type Rules = {
  /** Stands for a text that holds no number. */
  fallback?: number;
  allow_minus?: boolean;
  min?: number;
  max?: number;
};

/** What a field shows: a whole number, a minus that waits for its number, or nothing. */
export type ParsedNumber = { text: string; number: number };

/** Reads as much of a typed text as is a whole number; the wide digits of Chinese keyboards are digits, too. */
export function parse_number_input(typed: string, rules: Rules = {}): ParsedNumber {
  const { fallback = 0, allow_minus = true, min = -Infinity, max = Infinity } = rules;
  const plain = typed.normalize('NFKC');
  if (allow_minus && plain === '-') return { text: '-', number: fallback };
  const read = Number.parseInt(plain, 10);
  if (Number.isNaN(read)) return { text: '', number: fallback };
  const number = clamp(read, min, max) || 0; // never a minus before 0
  return { text: String(number), number };
}

export const radians_to_degrees = (radians: number) => Math.round(to_degrees(radians)) || 0;

/** The same direction, from -179 to 180. */
export function normalize_direction(degrees: number) {
  const rest = degrees % 360;
  return rest <= -180 ? rest + 360 : rest > 180 ? rest - 360 : rest || 0;
}
