import { Decimal } from 'decimal.js';
import { expect, test } from 'vitest';
import { type ArithmeticOperator, exact_arithmetic } from './exact_arithmetic.ts';
import { operators } from './operators.ts';
import { select_character } from './text.ts';

const list = [1, 2];

test.each<[string, unknown[], unknown]>([
  ['logic_compare EQ', ['5', 5], true],
  ['logic_compare GT', ['10', '9'], true],
  ['logic_compare GT', ['b', 'a'], true],
  ['logic_compare EQ', ['Cat', 'cat'], false],
  ['logic_compare EQ', ['', 0], false],
  ['logic_compare EQ', [true, 1], true],
  ['logic_compare EQ', [Number.NaN, Number.NaN], false],
  ['logic_compare NEQ', [Number.NaN, Number.NaN], true],
  ['logic_compare LTE', [Number.NaN, 1], false],
  ['logic_compare EQ', [list, list], true],
  ['logic_compare EQ', [list, [1, 2]], false],
  ['math_number_property EVEN', [0], true],
  ['math_number_property EVEN', [1.5], false],
  ['math_number_property ODD', [-3], true],
  ['math_number_property PRIME', [97], true],
  ['math_number_property PRIME', [91], false],
  ['math_number_property PRIME', [Infinity], false],
  ['math_number_property WHOLE', ['word'], false],
  ['math_number_property POSITIVE', [0], false],
  ['divisible_by', [9, 3], true],
  ['divisible_by', [0.3, 0.1], true],
  ['divisible_by', [9, 0], false],
  ['math_modulo', [-1, 10], 9],
  ['math_modulo', [1, -10], -9],
  ['math_modulo', [5.5, 2], 1.5],
  ['math_modulo', [5, 0], Number.NaN],
  ['math_single ROOT', [-1], Number.NaN],
  ['math_single POW10', [3], 1000],
  ['math_trig SIN', [180], 0],
  ['math_trig TAN', [45], 1],
  ['math_trig ASIN', [1], 90],
  ['math_round ROUND', [-2.5], -2],
  ['math_round ROUND', ['2.5'], 3],
  ['calculate', ['1+2'], 3],
  ['calculate', [' 0.1 + 0.2 '], 0.3],
  ['calculate', ['(1+2)×3÷2'], 4.5],
  ['calculate', ['（１＋２）×３'], 9],
  ['calculate', ['-2^2'], -4],
  ['calculate', ['2^3^2'], 512],
  ['calculate', ['2*-3'], -6],
  ['calculate', ['-7%4'], 1],
  ['text_length', [12.5], 4],
  ['text_length', [list], 3],
  ['text_length', ['Tom😀'], 4],
  ['text_contain', ['abc', ''], true],
  ['text_split', ['1,2', ','], ['1', '2']],
  ['text_split', ['ab', ''], ['a', 'b']],
  ['text_select', ['hello', 2, 4], 'ell'],
  ['text_select', ['hello', 4, 2], 'lle'],
  ['text_select', ['hello', 4, 99], 'lo'],
  ['text_select', ['hello', 1, 0], ''],
  ['text_select', ['hello', 6, 5], ''],
  ['text_select', ['hello', 3, 2], 'le'],
  ['text_select', ['Tom😀!', 4, 5], '😀!'],
])('%s of %j is %j', (name, inputs, expected) => {
  const [type = '', option = ''] = name.split(' ');
  const run = operators.get(type)?.run;
  const result = typeof run === 'function' ? run(...inputs) : run?.[option]?.(...inputs);
  expect(result).toEqual(expected);
});

test.each(['', '1+', '1 2', '10²', 'a', '(1', 'alert(1)', '1;2', 'constructor', '('.repeat(10_000)])(
  'calculate refuses %j',
  (input) => {
    const run = operators.get('calculate')?.run as (input: string) => unknown;
    expect(() => run(input)).toThrow('bad math expression');
  },
);

test('one character of a text', () => {
  expect(select_character('Tom😀', 4)).toBe('😀');
  expect(['e', '', '', ''].map((_, i) => select_character('hello', [2, 9, 0, 'x'][i]))).toEqual(['e', '', '', '']);
});

test.each<[unknown, ArithmeticOperator, unknown, unknown]>([
  [0.1, 'ADD', 0.2, 0.3],
  [1.1, 'MULTIPLY', 3, 3.3],
  [7, 'DIVIDE', 0, Infinity],
  [1, 'DIVIDE', 3, 1 / 3],
  [1 / 3, 'MULTIPLY', 3, 1],
  [0.1 / 3, 'MULTIPLY', 3, 0.1],
  [1, 'ADD', 1e-14, 1.00000000000001],
  ['abc', 'MULTIPLY', 2, Number.NaN],
  ['2.5', 'MULTIPLY', 2, 5],
  ['3', 'ADD', 4, '34'],
  [true, 'ADD', 1, 2],
  [[1, 2], 'ADD', 3, '1,23'],
  [2, 'POWER', 0.5, Math.SQRT2],
  [Infinity, 'MINUS', Infinity, Number.NaN],
])('%j %s %j is %j', (a, operator, b, expected) => {
  expect(exact_arithmetic(a, b, operator)).toEqual(expected);
});

test('short cuts give what the decimal library gives', () => {
  const exact = Decimal.clone({ precision: 20, rounding: Decimal.ROUND_HALF_UP });
  const by_library = {
    ADD: (a: number, b: number) => new exact(a).plus(b),
    MINUS: (a: number, b: number) => new exact(a).minus(b),
    MULTIPLY: (a: number, b: number) => new exact(a).times(b),
    DIVIDE: (a: number, b: number) => new exact(a).div(b),
    POWER: (a: number, b: number) => new exact(a).pow(b),
  };
  const numbers = [0, 1, -1, 3, 7, 0.1, -0.7, 1.005, 19.99, 1234.5678, 1e-6, 1e-7, 33333333.3, 2 ** 31, 2 ** 53, 1e21];
  const differences: string[] = [];
  for (const a of numbers) {
    for (const b of numbers) {
      for (const [operator, run] of Object.entries(by_library)) {
        if (b === 0 && operator === 'DIVIDE') continue;
        const expected = run(a, b).toNumber();
        const result = exact_arithmetic(a, b, operator as ArithmeticOperator);
        if (result !== expected && !Object.is(result, expected))
          differences.push(`${a} ${operator} ${b}: ${result}, not ${expected}`);
      }
    }
  }
  expect(differences).toEqual([]);
});
