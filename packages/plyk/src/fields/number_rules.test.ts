import { expect, test } from 'vitest';
import { constrain, describe_rules, finish_number, type NumberRules, read_typed_number } from './number_rules.ts';

const rules = (min: number, max: number, more: Partial<NumberRules> = {}): NumberRules => ({
  min,
  max,
  precision: 0,
  mod: null,
  exceptions: [],
  ...more,
});
const angle = rules(-180, 180, { mod: 'true' });

test.each<[string, NumberRules, number, number, string]>([
  ['a range', rules(2, 60), 100, 60, '2 – 60'],
  ['an open range', rules(0, Infinity), -1, 0, '≥ 0'],
  ['whole numbers', rules(1, Infinity, { precision: 1 }), 2.4, 2, '1, 2, 3 …'],
  ['steps', rules(0, 1, { precision: 0.1 }), 0.32, 0.3, '0, 0.1, 0.2 … 1'],
  ['an exception', rules(0, 100, { exceptions: [360] }), 360, 360, '0 – 100'],
  ['angles', angle, 270, -90, ''],
  ['half a turn and more turns', angle, 540, 180, ''],
])('%s: what is kept of a number, and what is said', (_what, allowed, typed, kept, said) => {
  expect(constrain(typed, allowed)).toBe(kept);
  expect(describe_rules(allowed)).toBe(said);
});

test.each([
  ['12', '12', '12'],
  ['-', '-', undefined],
  ['-0.', '-0.', '-0'],
  ['1e', '1e', '1'],
  ['12。', '12.', '12'],
  ['－１２．５', '-12.5', '-12.5'],
  ['10²', undefined, undefined],
  ['0,', '0.', '0'],
  ['1,000', undefined, undefined],
  ['12a', undefined, undefined],
])('%s typed into a number stands there as %s and ends as %s', (typed, shown, ended) => {
  expect(read_typed_number(typed)).toBe(shown);
  if (shown !== undefined) expect(finish_number(shown)).toBe(ended);
});
