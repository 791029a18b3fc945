import { is_digit_code } from '#app/utils/texts.ts';

/** Nobody sees a blank beside a number. */
const DECIMAL_NUMBER = /^\s*-?\d+(\.\d+)?\s*$/;

/** What a program gets for a typed answer: a number when all of it is one. */
export const answer_of = (typed: string): string | number =>
  DECIMAL_NUMBER.test(typed) && !is_digit_code(typed) ? Number(typed) : typed;
