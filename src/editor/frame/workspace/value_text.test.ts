import { expect, test } from 'vitest';
import { value_text } from './value_text.ts';

const words = { yes: 'true', no: 'false', circular: '[Self referencing]' };
const circular: unknown[] = ['a'];
circular.push(circular);
const shared = [1];

test('a list is written as its items in brackets, and in itself as a list that holds itself', () => {
  const texts = [true, 7, [1, [2, 3], false], [shared, shared], circular].map((value) => value_text(value, words));
  expect(texts).toEqual(['true', '7', '[1,[2,3],false]', '[[1],[1]]', '[a,[Self referencing]]']);
});
