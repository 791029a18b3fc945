import { expect, test } from 'vitest';
import { hex_to_rgb, read_channel_text, read_hex_text } from './color_text.ts';

test.each([
  ['ff7B2e', { r: 255, g: 123, b: 46 }],
  ['#0A0000', { r: 10, g: 0, b: 0 }],
  ['#FFF', { r: 0, g: 0, b: 0 }],
])('%s is the colour %o', (text, rgb) => {
  expect(hex_to_rgb(text)).toEqual(rgb);
});

test.each([
  [' 300 ', 255],
  ['-5', 0],
  ['', 0],
  ['12a', 12],
  ['１２', 12],
  ['a', undefined],
])('"%s" typed for a channel gives %s', (text, value) => {
  expect(read_channel_text(text)).toBe(value);
});

test.each([
  ['aB', 'aB'],
  ['zz', undefined],
  ['00FF0a', '00ff0a'],
  ['#1234AB', '1234ab'],
  ['０Ｆ', '0F'],
  ['00FF0az', undefined],
  ['  ', ''],
])('"%s" typed for a colour gives %s', (text, value) => {
  expect(read_hex_text(text)).toBe(value);
});
