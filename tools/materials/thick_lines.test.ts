/*
 * Checks which lines `fill_thick_lines` turns into filled outlines, comparing the exact path data.
 */
import { expect, test } from 'vitest';
import { fill_thick_lines } from './thick_lines.ts';

const pen = 'stroke="red" stroke-width';

// Thickness counts after the transform: 0.2 * 40 is 8, so the second line is filled.
test.each([
  ['a line', `<path d="M0 0H9" fill="none" ${pen}="4"/>`, 'M0 -2L9 -2L9 2L0 2L0 -2Z'],
  [
    'one that its place makes thick',
    `<path d="M0 0H1" fill="none" ${pen}="0.2" transform="translate(5 0) scale(40)"/>`,
    'M5 -4L45 -4L45 4L5 4L5 -4Z',
  ],
  ['a shape and its rim', `<path d="M0 0H9V9H0Z" fill="red" ${pen}="2"/>`, 'M10 -1L-1 -1L-1 10L10 10L10 -1Z'],
])('%s becomes one shape', (_, line, d) => {
  expect(fill_thick_lines(line)).toBe(`<path d="${d}" fill="red" fill-rule="evenodd"/>`);
});

test('a thin line stays one', () => {
  // 8 * 0.4 is 3.2, below the limit of 4.
  const line = `<path d="M0 0H9" fill="none" ${pen}="8" transform="scale(0.4)"/>`;
  expect(fill_thick_lines(line)).toBe(line);
});
