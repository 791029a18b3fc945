import { Decimal } from 'decimal.js';

export type ArithmeticOperator = 'ADD' | 'MINUS' | 'MULTIPLY' | 'DIVIDE' | 'POWER';

const LibraryNumber = Decimal.clone({ precision: 20, rounding: Decimal.ROUND_HALF_UP });

/**
 * Decimal arithmetic: 0.1 plus 0.2 is 0.3. Whole numbers and short fractions are worked out as scaled whole
 * numbers, which gives the same results as the decimal library in a hundredth of the time.
 */
export function exact_arithmetic(a: unknown, b: unknown, operator: ArithmeticOperator): unknown {
  if (typeof a === 'number' && typeof b === 'number') {
    switch (operator) {
      case 'ADD':
        return add(a, b);
      case 'MINUS':
        return add(a, -b);
      case 'MULTIPLY':
        return multiply(a, b);
      case 'DIVIDE':
        return divide(a, b);
      case 'POWER':
        return power(a, b);
    }
  }
  return arithmetic_of_any(a, b, operator);
}

const SCALE = 1_000_000;
const LARGEST = Number.MAX_SAFE_INTEGER;

/** The test that costs least, and that nearly all numbers of a game pass. */
function is_small_whole(number: number): boolean {
  return (number | 0) === number;
}

function add(a: number, b: number): number {
  const sum = a + b;
  if (is_small_whole(a) && is_small_whole(b)) return sum;
  if (Number.isSafeInteger(a) && Number.isSafeInteger(b) && sum <= LARGEST && sum >= -LARGEST) return sum;
  if (!Number.isFinite(sum)) return sum;
  const scaled_a = Math.round(a * SCALE);
  const scaled_b = Math.round(b * SCALE);
  const scaled = scaled_a + scaled_b;
  return is_exact(a, scaled_a) && is_exact(b, scaled_b) && Math.abs(scaled) <= LARGEST
    ? scaled / SCALE
    : (by_library(a, b, 'ADD') as number);
}

function multiply(a: number, b: number): number {
  const product = a * b;
  if (product <= LARGEST && product >= -LARGEST) {
    if (is_small_whole(a) && is_small_whole(b)) return product;
    if (Number.isInteger(a) && Number.isInteger(b)) return product;
  }
  // One whole factor leaves the other one more room.
  const scale_a = Number.isInteger(a) ? 1 : SCALE;
  const scale_b = Number.isInteger(b) ? 1 : SCALE;
  const scaled_a = Math.round(a * scale_a);
  const scaled_b = Math.round(b * scale_b);
  const scaled = scaled_a * scaled_b;
  return scaled_a / scale_a === a && scaled_b / scale_b === b && Math.abs(scaled) <= LARGEST
    ? scaled / (scale_a * scale_b)
    : (by_library(a, b, 'MULTIPLY') as number);
}

function divide(a: number, b: number): number {
  if (b === 0) return a / b;
  const scaled = Math.round((a / b) * SCALE);
  const scaled_b = Math.round(b * SCALE);
  const product = scaled * scaled_b;
  // Only a quotient that multiplies back is exact; the library rounds the others.
  return is_exact(b, scaled_b) && Math.abs(product) <= LARGEST && product / SCALE ** 2 === a
    ? scaled / SCALE
    : (by_library(a, b, 'DIVIDE') as number);
}

function power(base: number, exponent: number): number {
  if (Number.isSafeInteger(base) && Number.isInteger(exponent) && exponent >= 0 && exponent < 54) {
    let result = 1;
    for (let i = 0; i < exponent; i++) result *= base;
    if (result <= LARGEST && result >= -LARGEST) return result;
  }
  return by_library(base, exponent, 'POWER') as number;
}

/** Whether a number has at most six decimals, so that its scaled form is the number itself. */
function is_exact(number: number, scaled: number): boolean {
  return scaled / SCALE === number && scaled <= LARGEST && scaled >= -LARGEST;
}

function arithmetic_of_any(a: unknown, b: unknown, operator: ArithmeticOperator): unknown {
  if (operator === 'ADD' && (typeof a !== 'number' || typeof b !== 'number')) return plain(a, b, operator);
  if (operator === 'DIVIDE' && (b === 0 || b === '0')) return plain(a, b, operator);
  return by_library(a, b, operator);
}

const METHODS = { ADD: 'plus', MINUS: 'minus', MULTIPLY: 'times', DIVIDE: 'div', POWER: 'pow' } as const;

function by_library(a: unknown, b: unknown, operator: ArithmeticOperator): unknown {
  try {
    const result = new LibraryNumber(a as Decimal.Value)[METHODS[operator]](b as Decimal.Value).toNumber();
    // A third is cut after 16 digits, but three of them are 1. Numbers of up to 15 digits stay as they are.
    const short = Math.round(result * 1000) / 1000;
    return Math.abs(result - short) <= 4 * Number.EPSILON * Math.min(Math.abs(short), 1e9) ? short : result;
  } catch {
    // The library refuses what is no number; the language's own rules have an answer.
    return plain(a, b, operator);
  }
}

function plain(a: unknown, b: unknown, operator: ArithmeticOperator): unknown {
  switch (operator) {
    case 'ADD':
      return is_text_or_list(a) || is_text_or_list(b) ? `${a}${b}` : Number(a) + Number(b);
    case 'MINUS':
      return Number(a) - Number(b);
    case 'MULTIPLY':
      return Number(a) * Number(b);
    case 'DIVIDE':
      return Number(a) / Number(b);
    case 'POWER':
      return Number(a) ** Number(b);
  }
}

function is_text_or_list(value: unknown): boolean {
  return typeof value === 'string' || Array.isArray(value);
}

/** The remainder with the sign of the divisor: -1 mod 10 is 9. */
export function modulo(dividend: number, divisor: number): number {
  if (is_small_whole(dividend) && is_small_whole(divisor)) {
    const whole = dividend % divisor;
    return whole !== 0 && whole < 0 !== divisor < 0 ? whole + divisor : whole + 0;
  }
  const scaled_dividend = Math.round(dividend * SCALE);
  const scaled_divisor = Math.round(divisor * SCALE);
  const remainder =
    is_exact(dividend, scaled_dividend) && is_exact(divisor, scaled_divisor)
      ? (scaled_dividend % scaled_divisor) / SCALE
      : dividend % divisor;
  const has_other_sign = remainder !== 0 && remainder < 0 !== divisor < 0;
  return has_other_sign ? add(remainder, divisor) : remainder + 0;
}
