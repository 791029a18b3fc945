import { VornFault } from '../errors.ts';
import { type ArithmeticOperator, exact_arithmetic, modulo } from './exact_arithmetic.ts';
import { text_of } from './values.ts';

/** Texts that were worked out before. An expression holds no names, so its value never changes. */
const known_results = new Map<string, number>();
const KNOWN_RESULTS_LIMIT = 1000;
const DEEPEST_NESTING = 200;

/** The value of a text such as "(1+2)×3". Knows + - * / % ^, brackets, signs and decimals, and nothing else. */
export function calculate(input: unknown): number {
  if (typeof input === 'number') return input;
  const text = text_of(input);
  const known = known_results.get(text);
  if (known !== undefined) return known;
  const result = new ExpressionReader(to_usual_width(text)).read();
  if (known_results.size >= KNOWN_RESULTS_LIMIT) known_results.clear();
  known_results.set(text, result);
  return result;
}

/** Chinese keyboards type wide brackets, signs and digits. */
const to_usual_width = (text: string) => text.replace(/[！-～]/g, (sign) => sign.normalize('NFKC'));

const TOKEN = /\s*(?:(\d+(?:\.\d*)?(?:e[+-]?\d+)?|\.\d+(?:e[+-]?\d+)?)|([-+*/%^()×÷−]))\s*/giy;

const SUM_OPERATORS = new Map<string, ArithmeticOperator>([
  ['+', 'ADD'],
  ['-', 'MINUS'],
  ['−', 'MINUS'],
]);
const PRODUCT_OPERATORS = new Map<string, ArithmeticOperator | 'MODULO'>([
  ['*', 'MULTIPLY'],
  ['×', 'MULTIPLY'],
  ['/', 'DIVIDE'],
  ['÷', 'DIVIDE'],
  ['%', 'MODULO'],
]);

class ExpressionReader {
  private readonly tokens: string[] = [];
  private position = 0;
  private nesting = 0;

  constructor(text: string) {
    TOKEN.lastIndex = 0;
    let end = 0;
    for (let match = TOKEN.exec(text); match; match = TOKEN.exec(text)) {
      this.tokens.push(match[1] ?? match[2] ?? '');
      end = TOKEN.lastIndex;
    }
    if (end !== text.length) throw bad_expression();
  }

  read(): number {
    const result = this.sum();
    if (this.position !== this.tokens.length) throw bad_expression();
    return result;
  }

  private sum(): number {
    if (++this.nesting > DEEPEST_NESTING) throw bad_expression();
    let result = this.product();
    for (let operator = this.take(SUM_OPERATORS); operator; operator = this.take(SUM_OPERATORS)) {
      result = exact(result, this.product(), operator);
    }
    this.nesting--;
    return result;
  }

  private product(): number {
    let result = this.signed();
    for (let operator = this.take(PRODUCT_OPERATORS); operator; operator = this.take(PRODUCT_OPERATORS)) {
      const right = this.signed();
      result = operator === 'MODULO' ? modulo(result, right) : exact(result, right, operator);
    }
    return result;
  }

  /** A sign binds less than a power: -2^2 is -4. */
  private signed(): number {
    let is_negative = false;
    for (let sign = this.take(SUM_OPERATORS); sign; sign = this.take(SUM_OPERATORS)) {
      if (sign === 'MINUS') is_negative = !is_negative;
    }
    const value = this.power();
    return is_negative ? -value : value;
  }

  private power(): number {
    const base = this.operand();
    if (this.tokens[this.position] !== '^') return base;
    this.position++;
    if (++this.nesting > DEEPEST_NESTING) throw bad_expression();
    const exponent = this.signed();
    this.nesting--;
    return exact(base, exponent, 'POWER');
  }

  private operand(): number {
    const token = this.tokens[this.position++] ?? '';
    if (token === '(') {
      const result = this.sum();
      if (this.tokens[this.position++] !== ')') throw bad_expression();
      return result;
    }
    if (!/^[\d.]/.test(token)) throw bad_expression();
    return Number(token);
  }

  private take<Operator>(operators: ReadonlyMap<string, Operator>): Operator | undefined {
    const operator = operators.get(this.tokens[this.position] ?? '');
    if (operator) this.position++;
    return operator;
  }
}

function exact(a: number, b: number, operator: ArithmeticOperator): number {
  return exact_arithmetic(a, b, operator) as number;
}

function bad_expression(): VornFault {
  return new VornFault(['VORN.USER', 'block_bad_math_expression']);
}
