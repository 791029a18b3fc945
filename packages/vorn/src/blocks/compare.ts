import { plain_number_of, text_of } from './values.ts';

/** Values that both read as numbers compare as numbers, others as texts: the typed answer "5" equals 5. */
export function equals(a: unknown, b: unknown): boolean {
  if (typeof a === 'number' && typeof b === 'number') return a === b;
  return order(a, b) === 0;
}

export function differs(a: unknown, b: unknown): boolean {
  return !equals(a, b);
}

export function is_less(a: unknown, b: unknown): boolean {
  if (typeof a === 'number' && typeof b === 'number') return a < b;
  return order(a, b) < 0;
}

export function is_less_or_equal(a: unknown, b: unknown): boolean {
  if (typeof a === 'number' && typeof b === 'number') return a <= b;
  return order(a, b) <= 0;
}

export function is_greater(a: unknown, b: unknown): boolean {
  return is_less(b, a);
}

export function is_greater_or_equal(a: unknown, b: unknown): boolean {
  return is_less_or_equal(b, a);
}

/** Below 0, 0 or above 0 as a comes before, with or after b; NaN when they are neither equal nor in any order. */
function order(a: unknown, b: unknown): number {
  if (Number.isNaN(a) || Number.isNaN(b)) return Number.NaN;
  if (is_reference(a) && is_reference(b) && a !== b && text_of(a) === text_of(b)) return Number.NaN;
  const first = plain_number_of(a);
  const second = plain_number_of(b);
  if (first !== undefined && second !== undefined) return first === second ? 0 : first - second;
  const first_text = text_of(a);
  const second_text = text_of(b);
  return first_text === second_text ? 0 : first_text < second_text ? -1 : 1;
}

/** Two lists are equal only when they are the same list, whatever they hold. */
function is_reference(value: unknown): boolean {
  return typeof value === 'object' && value !== null;
}
