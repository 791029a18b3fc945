import { is_digit_code } from '#app/utils/texts.ts';

/** What a variable begins with, as typed: a number where the text is one and no code, and 0 for an empty text. */
export function read_initial_value(typed: string): string | number {
  if (Number.isNaN(Number(typed)) || is_digit_code(typed)) return typed;
  // Unlike `Number`, it reads decimal numbers only.
  const number = Number.parseFloat(typed) || 0;
  // The project's file has no infinite numbers.
  return Number.isFinite(number) ? number : String(number);
}
