/*
 * Checks how wrap_text breaks lines of at most eight UTF-16 units: a family sign takes five, so
 * two do not share a line.
 */
import { expect, test } from 'vitest';
import { wrap_text } from './wrap_text.ts';

test.each([
  ['one two three', ['one two ', 'three']],
  ['one\n\ntwo', ['one', '', 'two']],
  ['小猫在森林里跑步找钥匙', ['小猫在森林里跑步', '找钥匙']],
  ['小猫在森林里跑步，找钥匙“快”！', ['小猫在森林里跑', '步，找钥匙', '“快”！']],
  ['go abcdefghijkl on', ['go ', 'abcdefgh', 'ijkl on']],
  // A family is one sign of several code points.
  ['👩‍👧👩‍👧', ['👩‍👧', '👩‍👧']],
])('%j is broken into lines', (text, lines) => {
  expect(wrap_text(text, (line) => line.length <= 8)).toEqual(lines);
});
