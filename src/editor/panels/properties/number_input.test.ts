import { expect, test } from 'vitest';
import { normalize_direction } from './number_input.ts';
import { number_properties } from './number_properties.ts';

const property = (key: string) => {
  const found = number_properties.find((one) => one.key === key);
  if (!found) throw new Error(`There is no property ${key}`);
  return found;
};

test.each([
  ['x', '12a', '12', 12],
  ['x', 'a', '', 0],
  ['x', '-', '-', 0],
  ['x', '－１２', '-12', -12],
  ['x', '10²', '10', 10],
  ['x', '2.', '2.', 2],
  ['x', '1.7', '1.7', 1],
  ['x', '1.7.', '1.7', 1],
  ['x', '-.5', '-.5', 0],
  ['x', '２。５', '2.5', 2],
  ['x', '100001.5', '100000', 100000],
  ['y', '100001', '100000', 100000],
  ['scale', '0', '1', 1],
  ['scale', '-', '', 1],
  ['scale', '-5', '1', 1],
  ['scale', '.5', '.5', 1],
  ['rotation', '-180', '-180', -180],
  ['rotation', '-123456', '-123456', -123456],
  ['rotation', '1234567', undefined, undefined],
])('the field %s takes the typed %j as %j and shows the stage %j', (key, typed, text, number) => {
  expect(property(key).read_typing(typed)).toEqual(text === undefined ? undefined : { text, number });
});

test.each([
  ['x', '-', 0],
  ['x', '200000', 200000],
  ['x', '-2.5', -2],
  ['scale', '', 1],
  ['scale', '0', 1],
])('the field %s that is left with %j stores %j', (key, text, stored) => {
  expect(property(key).read(text)).toBe(stored);
});

test('directions are shown within one turn', () => {
  expect([-180, 540, 400, -190, 180, 0].map(normalize_direction)).toEqual([180, 180, 40, 170, 180, 0]);
  expect(property('rotation').show((400 * Math.PI) / 180)).toBe(40);
});
