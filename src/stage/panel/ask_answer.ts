const DECIMAL_NUMBER = /^-?(0|[1-9]\d*)(\.\d+)?$/;

/** What a program gets for a typed answer: a number when all of it is one. */
export const answer_of = (typed: string): string | number => (DECIMAL_NUMBER.test(typed) ? Number(typed) : typed);
