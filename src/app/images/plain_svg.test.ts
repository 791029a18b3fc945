// @vitest-environment page
import { expect, test } from 'vitest';
import { is_explosive_svg, is_plain_svg, may_be_plain_svg } from './plain_svg.ts';

/** A PNG that says it has so many pixels along each side. */
const png = (side: number) => {
  // Only the header counts: the signature, then width and height at bytes 16 and 20, big-endian as
  // `setUint32` writes by default. A side of 2000 gives 4 million pixels, below the limit of 4096
  // squared, and 9000 gives 81 million, above it.
  const bytes = new DataView(new ArrayBuffer(30));
  bytes.setUint32(0, 0x89504e47);
  bytes.setUint32(16, side);
  bytes.setUint32(20, side);
  return `data:image/png;base64,${btoa(String.fromCharCode(...new Uint8Array(bytes.buffer)))}`;
};
/**
 * Without the namespace, `svg_elements` would leave out every element, and most checks would have
 * nothing to look at.
 */
const svg = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg">${content}</svg>`;

// Each row comes close to something that is refused below. The 300 faded groups, for example, hold
// one path without an outline each, so none needs a layer, and with the root they make 601 of 1000
// elements.
test.each([
  ['shapes with gradients', '<linearGradient id="a"><stop/></linearGradient><path fill="url(#a)" d="M0 0h9v9"/>'],
  ['what the painter writes', '<g stroke-dasharray="" style="mix-blend-mode: normal"><path d="M0 0h9v9"/></g>'],
  ['parts that are cut out', '<clipPath id="a"><path d="M0 0h9v9"/></clipPath><g clip-path="url(#a)"><path/></g>'],
  ['bitmaps', `<defs><image id="a" href="${png(2000)}"/></defs><use href="#a"/>`],
  ['photos in a drawing of the painter', '<g><g/><g data-paper-blend-mode="destination-out"/></g>'],
  ['hundreds of faded areas', '<g opacity=".5"><path fill="red" d="M0 0h9v9"/></g>'.repeat(300)],
  ['notes of other programs', '<metadata xmlns:a="a"><a:note filter="url(#a)"/></metadata>'],
  ['templates that nothing uses', '<marker id="a" markerWidth="9"><path filter="url(#b)"/></marker><pattern id="b"/>'],
  ['a few copies', '<g id="a"><path/></g><use href="#a"/><use href="#a"/>'],
  [
    'the style sheets of drawing programs',
    '<linearGradient id="a"/><style>/* A */ .a,.b{fill:url(#a);opacity:0.5;}.b{stroke:#000;stroke-width:2px}</style><path class="a"/>',
  ],
  ['data of a drawing program', '<switch><foreignObject requiredExtensions="http://ns.adobe.com/a"/><path/></switch>'],
])('%s are drawn at once', (_, content) => {
  expect(is_plain_svg(svg(content))).toBe(true);
});

// Repeated rows are sized to pass one limit while the file itself stays small. Fifty copies of a
// group of 51 elements weigh 50 × 52 = 2600, though the file has about a hundred elements. The
// line of 4,001 letters is drawn 81 times, some 324,000 letters. The 1001 selectors times 901
// elements exceed 500,000 matches. Thirty layers exceed 20.
test.each([
  ['an element with an effect', '<path filter="url(#a)"/>'],
  ['a style with an effect', '<path style="fill: red; clip-path: url(#a)"/>'],
  ['a clip path that is clipped', '<clipPath id="a"><path clip-path="url(#a)"/></clipPath><g clip-path="url(#a)"/>'],
  ['many clip paths', `<clipPath id="a"><path/></clipPath>${'<g clip-path="url(#a)"/>'.repeat(30)}`],
  ['a style sheet with an effect', '<style>path { fill: red; mask: url(#a) }</style><path/>'],
  ['a style sheet that moves', '<style>@keyframes a { to { fill: red } } path { fill: red }</style><path/>'],
  [
    'a style sheet with a pattern',
    '<pattern id="a"/><style>.a { fill: url(#a) } .a { fill: red }</style><path class="a"/>',
  ],
  ['a style sheet for elements that take long to find', '<style>* * * * { fill: red }</style><path/>'],
  ['a pattern with an odd name', '<pattern id="a;fill:b"/><style>path{fill:url("#a;fill:b")}</style><path/>'],
  [
    'a style sheet that fades groups',
    `<style>g { opacity: .9 } g { opacity: 1 }</style>${'<g><path/><path/></g>'.repeat(30)}`,
  ],
  [
    'a style sheet that gives faded areas an outline',
    `<style>path { stroke: red }</style>${'<path opacity=".9" stroke="none"/>'.repeat(30)}`,
  ],
  [
    'a style sheet of many rules for many elements',
    `<style>${'a,'.repeat(1000)}b{fill:red}</style>${'<g/>'.repeat(900)}`,
  ],
  ['a pattern', '<pattern id="a"/><path style="fill: url(#a)"/>'],
  ['a pattern by another spelling', '<pattern id="a"/><path fill="url(#%61)"/>'],
  ['a style sheet in a template', '<mask><style>path { mask: url(#a) }</style></mask>'],
  ['a style sheet of a page', '<style xmlns="http://www.w3.org/1999/xhtml">path { filter: url(#a) }</style>'],
  ['many copies', `<g id="a">${'<path/>'.repeat(50)}</g>${'<use href="#a"/>'.repeat(50)}`],
  ['many copies of a long line', `<path id="a" d="M${'0 '.repeat(2000)}"/>${'<use href="#a"/>'.repeat(80)}`],
  ['a copy of itself', '<g id="a"><use href="#a"/></g>'],
  ['a page inside it', '<foreignObject/>'],
  ['dashes', '<path stroke-dasharray=".001"/>'],
  ['groups that are faded as a whole', '<g opacity=".9"><path/><path/></g>'.repeat(30)],
  ['faded areas with an outline', `<g stroke="red">${'<path opacity=".9"/>'.repeat(30)}</g>`],
  ['a bitmap with many pixels', `<image href="${png(9000)}"/>`],
  ['a drawing inside it', '<image href="data:image/svg+xml;base64,AAAA"/>'],
  ['thousands of shapes', '<path/>'.repeat(2000)],
])('an SVG with %s is tried out first', (_, content) => {
  expect(is_plain_svg(svg(content))).toBe(false);
});

/**
 * 4,000 letters: harmless once, too many when a hundred elements repeat them.
 */
const outline = 'h1v1'.repeat(1000);

// The sum is taken from the text alone. A value that names another text counts as infinite, and so
// does a declaration left over after the readable ones are removed, as in the row with comments. A
// declared attribute counts once for each element, here 101 times.
test.each([
  ['texts that stand for a few letters', '<!ENTITY a "fill:red"><!ENTITY b "http://b.example/">', true],
  ['an attribute of the root', '<!ATTLIST svg xmlns:xlink CDATA #FIXED "http://www.w3.org/1999/xlink">', true],
  ['a long text that is named often', `<!ENTITY a "${outline}">`, false],
  ['texts of texts', '<!ENTITY b "aa"><!ENTITY a "&b;&b;">', false],
  ['a long text in one of a comment', `<!--<!ENTITY a ""><!ENTITY b "--><!ENTITY a '${outline}'><!--">-->`, false],
  ['a long attribute of every element', `<!ATTLIST path d CDATA "${outline}">`, false],
])('an SVG that declares %s may be plain: %3$s', (_, declared, expected) => {
  // Only rows that declare `a` may name it, since an undeclared name counts as infinite and would
  // refuse the others for the wrong reason.
  const content = declared.includes('ENTITY a') ? '<path style="&a;"/>'.repeat(100) : '<path/>'.repeat(100);
  expect(may_be_plain_svg(`<!DOCTYPE svg [${declared}]>${svg(content)}`)).toBe(expected);
});

// Twenty thousand comments are 140,000 letters, so only the limit of 1000 comments stops them.
// Forty thousand are 280,000, but the quotes make them look like a bitmap, which is cut out before
// letters are counted. They are caught because comments are counted in the whole text.
test.each([
  ['three comments', true, '<!---->'.repeat(3)],
  ['thousands of comments', false, '<!---->'.repeat(20_000)],
  ['more of them in what looks like a bitmap', false, `<!--"data:image/png-->${'<!---->'.repeat(40_000)}<!--"-->`],
])('an SVG with %s before its drawing may be plain: %s', (_, expected, comments) => {
  expect(may_be_plain_svg(comments + svg('<path/>'))).toBe(expected);
});

/**
 * Both `use` elements point to a group without any, so this is one level of copying. A `use` of
 * `b` adds the second level, which `is_nested` looks for.
 */
const copies = '<g id="a"><path/></g><g id="b"><use href="#a"/><use href="#a"/></g>';

// Dashes and simple copies are not explosive, even where `is_plain_svg` turns them down: the first
// row is refused there, yet expected to be false here.
test.each([
  ['outlines of dashes', '<path stroke-dasharray="1"/>', false],
  ['copies of shapes', copies, false],
  ['copies of copies', `${copies}<use href="#b"/>`, true],
  ['a filter', '<g style="filter: url(#a)"/>', true],
  ['a style sheet with one', '<style>path { filter: url(#a) }</style>', true],
  ['a page inside it', '<foreignObject/>', true],
])('where nothing can be tried out, an SVG with %s may take forever: %3$s', (_, content, expected) => {
  expect(is_explosive_svg(svg(content))).toBe(expected);
});
