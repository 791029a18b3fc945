import { is_digit_code } from '#app/utils/texts.ts';

/** A count may be typed as it stands on a clock or a scoreboard: 05, 007 or 0000. */
const is_code = (typed: string) => is_digit_code(typed) && typed.trim().length > 3 && Number(typed) !== 0;

/** What a variable begins with, as typed: a number where the text is one and no code, and 0 for an empty text. */
export function read_initial_value(typed: string): string | number {
  if (Number.isNaN(Number(typed)) || is_code(typed)) return typed;
  // Unlike `Number`, it reads decimal numbers only.
  const number = Number.parseFloat(typed) || 0;
  // The project's file has no infinite numbers.
  return Number.isFinite(number) ? number : String(number);
}
