// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { parse_svg } from '../utils/svg.ts';
import { is_plain_svg } from './plain_svg.ts';

/** A PNG that says it has so many pixels along each side. */
const png = (side: number) => {
  const bytes = new DataView(new ArrayBuffer(30));
  bytes.setUint32(0, 0x89504e47);
  bytes.setUint32(16, side);
  bytes.setUint32(20, side);
  return `data:image/png;base64,${btoa(String.fromCharCode(...new Uint8Array(bytes.buffer)))}`;
};
const is_plain = (content: string, attributes = 'width="1600" height="900"') =>
  is_plain_svg(parse_svg(`<svg xmlns="http://www.w3.org/2000/svg" ${attributes}>${content}</svg>`));

test.each([
  ['shapes with gradients', '<linearGradient id="a"><stop/></linearGradient><path fill="url(#a)" d="M0 0h9v9"/>'],
  ['what the painter writes', '<g stroke-dasharray="" style="mix-blend-mode: normal"><path d="M0 0h9v9"/></g>'],
  ['bitmaps', `<defs><image id="a" href="${png(2000)}"/></defs><use href="#a"/>`],
  ['hundreds of faded areas', '<g opacity=".5"><path fill="red" d="M0 0h9v9"/></g>'.repeat(300)],
  ['notes of other programs', '<metadata xmlns:a="a"><a:note filter="url(#a)"/></metadata>'],
])('%s are drawn at once', (_, content) => {
  expect(is_plain(content)).toBe(true);
});

test.each([
  ['an element with an effect', '<path filter="url(#a)"/>'],
  ['a style with an effect', '<path style="fill: red; clip-path: url(#a)"/>'],
  ['a style sheet', '<style>path { fill: red }</style>'],
  ['copies of shapes', '<g id="a"><path/></g><use href="#a"/>'],
  ['a page inside it', '<foreignObject/>'],
  ['dashes', '<path stroke-dasharray=".001"/>'],
  ['groups that are faded as a whole', '<g opacity=".9"><path/><path/></g>'.repeat(30)],
  ['faded areas with an outline', `<g stroke="red">${'<path opacity=".9"/>'.repeat(30)}</g>`],
  ['a bitmap with many pixels', `<image href="${png(9000)}"/>`],
  ['a drawing inside it', '<image href="data:image/svg+xml;base64,AAAA"/>'],
  ['thousands of shapes', '<path/>'.repeat(2000)],
])('an SVG with %s is tried out first', (_, content) => {
  expect(is_plain(content)).toBe(false);
});

test('a very large SVG is tried out first', () => {
  expect(is_plain('<path/>', 'width="9000" height="9000"')).toBe(false);
});
