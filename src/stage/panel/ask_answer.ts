/** Nobody sees a blank beside a number. A zero before it may be one of a code's, and so many digits are one. */
const DECIMAL_NUMBER = /^\s*-?(0|[1-9]\d{0,14})(\.\d+)?\s*$/;

/** What a program gets for a typed answer: a number when all of it is one. */
export const answer_of = (typed: string): string | number => (DECIMAL_NUMBER.test(typed) ? Number(typed) : typed);
