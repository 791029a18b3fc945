import { expect, test } from 'vitest';
import { answer_of } from './ask_answer.ts';

test.each([
  ['-0.5', -0.5],
  ['12', 12],
  ['3 ', 3],
  ['007', '007'],
  ['123456789012345678', '123456789012345678'],
  ['1.', '1.'],
  ['+3', '+3'],
  ['3 moths', '3 moths'],
])('the answer "%s" is %j', (typed, answer) => {
  expect(answer_of(typed)).toBe(answer);
});
