import { expect, test } from 'vitest';
import { is_safe_op } from './op_paths.ts';

test.each([
  [100, true],
  [101, false],
  [1e5, false],
])('an operation whose path has %i steps is well-formed: %s', (length, expected) => {
  const steps = Array(length - 1).fill('a');
  expect(is_safe_op(['theatre', ...steps, { i: 1 }])).toBe(expected);
  expect(is_safe_op(['theatre', [...steps, { i: 1 }], ['b', { i: 1 }]])).toBe(expected);
});
