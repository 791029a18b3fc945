// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { drawable_svg } from './svg.ts';

/** Each level is drawn ten times by the next. */
const nested = (levels: number, draw: (inner: string) => string) => {
  const level = (_: unknown, at: number) => `<g id="level${at}">${draw(`#level${at - 1}`).repeat(10)}</g>`;
  return `<svg xmlns="http://www.w3.org/2000/svg"><defs>${Array.from({ length: levels }, level).join('')}</defs></svg>`;
};

test.each([
  ['uses', (inner: string) => `<use href="${inner}"/>`],
  ['older uses', (inner: string) => `<use xmlns:xlink="http://www.w3.org/1999/xlink" xlink:href="${inner}"/>`],
  ['masks', (inner: string) => `<path mask="url(${inner})"/>`],
  ['clip paths', (inner: string) => `<path style="fill: red; clip-path: url('${inner}')"/>`],
  ['markers', (inner: string) => `<path marker-mid="url( ${inner} )"/>`],
])('an SVG of nested %s is read unless they multiply too often', (_, draw) => {
  const [modest, endless] = [nested(4, draw), nested(9, draw)];
  expect(drawable_svg(modest)).toBe(modest);
  expect(() => drawable_svg(endless)).toThrow('repeats too many elements');
});

test('an SVG that refers to itself is read', () => {
  const circle =
    '<svg xmlns="http://www.w3.org/2000/svg"><g id="a"><use href="#b"/></g><g id="b"><use href="#a"/></g></svg>';
  expect(drawable_svg(circle)).toBe(circle);
});
