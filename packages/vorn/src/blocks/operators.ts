import * as compare from './compare.ts';
import { modulo } from './exact_arithmetic.ts';
import { calculate } from './math_expression.ts';
import { characters_of, select_text, split_text } from './text.ts';
import { number_of, plain_number_of, text_of } from './values.ts';

/** A reporter that works on its inputs alone. All of them must hold something. */
export type Operator = {
  inputs: readonly string[];
  /** The field that chooses the function, for a block with several. */
  option?: string;
  run: OperatorFunction | Record<string, OperatorFunction>;
};

// biome-ignore lint/suspicious/noExplicitAny: takes as many values as the operator has inputs.
export type OperatorFunction = (...values: any[]) => unknown;

const of_number = (run: (number: number) => unknown) => (value: unknown) => run(number_of(value));

/** Tests a number; what a child would not call a number has no property. */
const is_number_that = (test: (number: number) => boolean) => (value: unknown) => {
  const number = plain_number_of(value);
  return number !== undefined && test(number);
};

export const operators: ReadonlyMap<string, Operator> = new Map<string, Operator>([
  [
    'logic_compare',
    {
      inputs: ['A', 'B'],
      option: 'OP',
      run: {
        EQ: compare.equals,
        NEQ: compare.differs,
        LT: compare.is_less,
        LTE: compare.is_less_or_equal,
        GT: compare.is_greater,
        GTE: compare.is_greater_or_equal,
      },
    },
  ],
  [
    'math_number_property',
    {
      inputs: ['NUMBER_TO_CHECK'],
      option: 'PROPERTY',
      run: {
        EVEN: is_number_that((number) => number % 2 === 0),
        ODD: is_number_that((number) => Math.abs(number % 2) === 1),
        PRIME: is_number_that(is_prime),
        WHOLE: is_number_that(Number.isInteger),
        POSITIVE: is_number_that((number) => number > 0),
        NEGATIVE: is_number_that((number) => number < 0),
      },
    },
  ],
  [
    'divisible_by',
    {
      inputs: ['NUMBER_TO_CHECK', 'DIVISOR'],
      run: (number, divisor) => modulo(number_of(number), number_of(divisor)) === 0,
    },
  ],
  [
    'math_modulo',
    {
      inputs: ['DIVIDEND', 'DIVISOR'],
      run: (dividend, divisor) => modulo(number_of(dividend), number_of(divisor)),
    },
  ],
  [
    'math_single',
    {
      inputs: ['NUM'],
      option: 'OP',
      run: {
        ROOT: of_number(Math.sqrt),
        ABS: of_number(Math.abs),
        NEG: of_number((number) => 0 - number),
        LN: of_number(Math.log),
        LOG10: of_number(Math.log10),
        EXP: of_number(Math.exp),
        // The literal is exact where the power function is off by a digit.
        POW10: of_number((number) => (Number.isInteger(number) ? Number(`1e${number}`) : 10 ** number)),
      },
    },
  ],
  [
    'math_trig',
    {
      inputs: ['NUM'],
      option: 'OP',
      run: {
        SIN: of_number((degrees) => rounded(Math.sin(radians(degrees)))),
        COS: of_number((degrees) => rounded(Math.cos(radians(degrees)))),
        TAN: of_number((degrees) => rounded(Math.tan(radians(degrees)))),
        ASIN: of_number((ratio) => rounded(degrees(Math.asin(ratio)))),
        ACOS: of_number((ratio) => rounded(degrees(Math.acos(ratio)))),
        ATAN: of_number((ratio) => rounded(degrees(Math.atan(ratio)))),
      },
    },
  ],
  [
    'math_round',
    {
      inputs: ['NUM'],
      option: 'OP',
      run: { ROUND: of_number(Math.round), ROUNDUP: of_number(Math.ceil), ROUNDDOWN: of_number(Math.floor) },
    },
  ],
  ['calculate', { inputs: ['input'], run: calculate }],
  ['text_length', { inputs: ['VALUE'], run: (value) => characters_of(text_of(value)).length }],
  ['text_contain', { inputs: ['TEXT1', 'TEXT2'], run: (text, part) => text_of(text).includes(text_of(part)) }],
  ['text_split', { inputs: ['TEXT_TO_SPLIT', 'SPLIT_TEXT'], run: split_text }],
  ['text_select', { inputs: ['string', 'char_start_index', 'char_end_index'], run: select_text }],
]);

const radians = (angle: number) => (angle / 180) * Math.PI;
const degrees = (angle: number) => (angle * 180) / Math.PI;

/** Ten decimals are all that the eye and the stage can use, and they make sin 180 exactly 0. */
function rounded(number: number): number {
  return Math.round(number * 1e10) / 1e10 + 0;
}

function is_prime(number: number): boolean {
  if (!Number.isSafeInteger(number) || number < 2) return false;
  if (number % 2 === 0) return number === 2;
  const root = Math.sqrt(number);
  for (let divisor = 3; divisor <= root; divisor += 2) {
    if (number % divisor === 0) return false;
  }
  return true;
}
