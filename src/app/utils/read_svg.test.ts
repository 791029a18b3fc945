// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { image_budget } from './image_budget.ts';
import { drawable_svg } from './read_svg.ts';

/** A GIF that says it has so many pixels. */
const gif = (width: number, height: number) =>
  `data:image/gif;base64,${btoa(`GIF89a${String.fromCharCode(width & 255, width >> 8, height & 255, height >> 8)}${'\0'.repeat(30)}`)}`;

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
  [
    'masks of a style sheet',
    (inner: string) => `<style>.${inner.slice(1)} { mask: url(${inner}) }</style><path class="${inner.slice(1)}"/>`,
  ],
  ['uses in other letters', (inner: string) => `<use href="${inner.replace('l', '%6c')}"/>`],
  ['patterns', (inner: string) => `<rect fill="url(${inner})"/>`],
  ['groups in a pattern', (inner: string) => `<g style="stroke: url(${inner})"><path/></g>`],
])('an SVG of nested %s is read unless they multiply too often', (_, draw) => {
  const [modest, endless] = [nested(4, draw), nested(9, draw)];
  expect(drawable_svg(modest)).toBe(modest);
  expect(() => drawable_svg(endless)).toThrow('too long');
});

test.each([
  [
    'an SVG inside it',
    `<image href="data:image/svg+xml;base64,${btoa(nested(9, (inner) => `<use href="${inner}"/>`))}"/>`,
  ],
  [
    'markers at every corner',
    [1, 2, 3, 4]
      .map((at) => `<marker id="m${at}"><path marker-mid="url(#m${at - 1})" d="M0 0${'h1v1'.repeat(100)}"/></marker>`)
      .join(''),
  ],
  [
    'one pattern for many shapes',
    `<pattern id="p">${'<path/>'.repeat(600)}</pattern><g fill="url(#p)">${'<path/>'.repeat(600)}</g>`,
  ],
  [
    'filters whose steps double',
    `<filter id="f">${Array.from({ length: 30 }, (_, at) => `<feBlend in="${at - 1}" in2="${at - 1}" result="${at}"/>`).join('')}</filter><path filter="url(#f)"/>`,
  ],
  ['groups that are faded within each other', `${'<g opacity=".9">'.repeat(2500)}${'</g>'.repeat(2500)}`],
  ['a blur on each of many shapes', '<path style="filter: blur(9px)"/>'.repeat(400)],
  [
    'gradients of thousands of stops',
    `<linearGradient id="l">${'<stop/>'.repeat(5000)}</linearGradient>${'<path fill="url(#l)"/>'.repeat(3000)}`,
  ],
  [
    'gradients that take after each other',
    Array.from(
      { length: 3000 },
      (_, at) => `<linearGradient id="l${at}" href="#l${at - 1}"/><path fill="url(#l${at})"/>`,
    ).join(''),
  ],
  [
    'patterns that take after each other',
    Array.from(
      { length: 9 },
      (_, at) =>
        `<pattern id="p${at}">${`<path fill="url(#q${at - 1})"/>`.repeat(10)}</pattern><pattern id="q${at}" href="#p${at}"/>`,
    ).join(''),
  ],
  [
    'texts on a long line',
    `<path id="p" d="M0 0${'h1v1'.repeat(9000)}"/>${'<text><textPath href="#p">a</textPath></text>'.repeat(500)}`,
  ],
  ['a long line that crosses itself everywhere', `<polyline points="${'0 0 900 900 '.repeat(9000)}"/>`],
  ['a line whose stroke crosses itself', `<polyline stroke="red" points="${'0 0 100 100 '.repeat(4500)}"/>`],
  ['letters', `<text>${'a'.repeat(200_000)}</text>`],
  ['letters that each have a place', `<text x="${'1 '.repeat(50_000)}">${'a'.repeat(50_000)}</text>`],
  ['blurs that reach far', '<path style="filter: blur(900px)"/>'.repeat(40)],
  ['bitmaps with many pixels', `<image href="${gif(9000, 9000)}"/>`.repeat(2)],
  ['tags', '<g/>'.repeat(300_000)],
  ['a mask for the whole drawing', `<mask id="m"/>${'<g mask="url(#m)"/>'.repeat(400)}`],
])('an SVG that repeats too much by %s is refused', (_, content) => {
  expect(() => drawable_svg(`<svg xmlns="http://www.w3.org/2000/svg">${content}</svg>`)).toThrow('too long');
});

test.each([
  ['small parts', '<g>', false],
  ['parts that a transform makes large', '<g transform="scale(20)">', true],
  ['parts that a style makes large', '<g style="transform: scale(20)">', true],
  ['parts that are copied', '<use href="#g" transform="scale(20)"/><g id="g">', true],
])('400 blurs of %s', (_, group, is_refused) => {
  const blur = '<filter id="f" filterUnits="userSpaceOnUse" width="90" height="90"><feGaussianBlur/></filter>';
  const parts = `${group}${'<path filter="url(#f)"/>'.repeat(400)}</g>`;
  const read = () =>
    drawable_svg(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 900 900">${blur}${parts}</svg>`);
  if (is_refused) expect(read).toThrow('too long');
  else expect(read).not.toThrow();
});

test.each([
  ['one', 1, 900, false],
  ['the SVGs of a file', 20, 900, true],
  ['one as large as a poster', 1, 4000, true],
])('30 blurs in %s', (_, count, size, is_refused) => {
  const blurs = '<path style="filter: blur(9px)"/>'.repeat(30);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}">${blurs}</svg>`;
  const budget = image_budget();
  const read = () => Array.from({ length: count }, () => drawable_svg(svg, budget));
  if (is_refused) expect(read).toThrow('too long');
  else expect(read).not.toThrow();
});

test('an SVG that refers to itself is read', () => {
  const circle =
    '<svg xmlns="http://www.w3.org/2000/svg"><g id="a"><use href="#b"/></g><g id="b"><use href="#a"/></g></svg>';
  expect(drawable_svg(circle)).toBe(circle);
});

test.each([
  ['clip every shape', '*{clip-path:url(#a)}', 300],
  ['look at the shapes around', 'path:has(~ path .a){fill:red}', 300],
])('rules that %s are not held against the elements without end', (_, rule, count) => {
  const rules = `<style>${rule}</style>`.repeat(count);
  expect(() => drawable_svg(`<svg xmlns="http://www.w3.org/2000/svg">${rules}${'<path/>'.repeat(2000)}</svg>`)).toThrow(
    'too many rules',
  );
});

test.each([
  ['10 5', false],
  ['.001', true],
])('lines with dashes of %s are refused: %s', (dashes, is_refused) => {
  const lines = `<g stroke-dasharray="${dashes}">${'<polyline points="0 0 900 0 900 900"/>'.repeat(20)}</g>`;
  const read = () => drawable_svg(`<svg xmlns="http://www.w3.org/2000/svg">${lines}</svg>`);
  if (is_refused) expect(read).toThrow('too long');
  else expect(read).not.toThrow();
});
