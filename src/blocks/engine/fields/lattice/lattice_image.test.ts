/*
 * Pins how a lattice image is stored after a change, and what a broken text reads as.
 */
import { expect, test } from 'vitest';
import { read_image, set_lights, write_image } from './lattice_image.ts';

const heart = write_image({ title: 'Small Heart', index: 1, value: Array(25).fill(1) });

test('an image that is changed keeps its title and index, without blanks', () => {
  const changed = set_lights(heart, (lit, index) => (index === 7 ? 1 - lit : lit));
  expect(changed).toMatch(/^{"title":"SmallHeart","index":1,"value":\[1,1,1,1,1,1,1,0,1/);
  expect(set_lights(changed, (lit, index) => (index === 7 ? 1 - lit : lit))).toBe(heart);
});

// `{"value":7}` does parse: a place in the number 7 is undefined, which is not 1, so each light
// reads 0.
test.each(['', 'null', '{"value":7}', '{"value":["<b>"]}'])('the lights of a broken value (%s) are off', (text) => {
  expect(read_image(text).value).toEqual(Array(25).fill(0));
});
