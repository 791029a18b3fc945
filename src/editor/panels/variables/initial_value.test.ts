import { expect, test } from 'vitest';
import { read_initial_value } from './initial_value.ts';

test.each([
  ['', 0],
  [' ', 0],
  ['3.50', 3.5],
  ['1e3', 1000],
  ['abc', 'abc'],
  ['12abc', '12abc'],
  ['1e999', 'Infinity'],
  ['0612345678', '0612345678'],
  ['007', 7],
  ['01.5', 1.5],
  ['0000', 0],
])('a variable that is given %j begins with %j', (typed, value) => {
  expect(read_initial_value(typed)).toBe(value);
});
