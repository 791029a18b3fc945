// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { image_checks, with_size } from './image_checks.ts';
import { ImageRefusal } from './image_refusal.ts';

// Vitest lifts this above the imports, so the checks load with it. With `has_sandbox` false,
// `is_quick_svg` goes by `is_plain_svg` alone and `try_out` by `is_explosive_svg`.
vi.mock('./svg_sandbox.ts', () => ({ has_sandbox: async () => false }));

test('where nothing can be tried out, the page shows plain drawings, also with copies of copies', async () => {
  const checks = image_checks();
  const outline = `<path id="a" d="M0 0${'h1v1'.repeat(2000)}"/>`;
  // The second `use` copies a group that holds a `use`, which counts as explosive. The outline of
  // some 8,000 letters is drawn three times, about 24,000 of the 250,000 allowed, so the drawing
  // is still plain.
  const copies = '<g id="b"><use href="#a"/></g><use href="#b"/>';
  const source = `<svg xmlns="http://www.w3.org/2000/svg">${outline}${copies}</svg>`;
  expect(await checks.drawable_svg(source)).toMatchObject({ shown: source });
  // Only the first group gets the filter: no longer plain, and explosive.
  const with_effect = source.replace('<g', '<g filter="url(#c)"');
  await expect(checks.drawable_svg(with_effect)).rejects.toBeInstanceOf(ImageRefusal);
});

test('where nothing can be tried out, an SVG whose few lines stand for many is refused before it is read', async () => {
  using read = vi.spyOn(DOMParser.prototype, 'parseFromString');
  const declared = `<!DOCTYPE svg [<!ENTITY a "M0 0${'h1v1'.repeat(1000)}">]>`;
  // About 4,000 letters named 100 times make 400,000.
  const source = `${declared}<svg xmlns="http://www.w3.org/2000/svg">${'<path d="&a;"/>'.repeat(100)}</svg>`;
  await expect(image_checks().drawable_svg(source)).rejects.toBeInstanceOf(ImageRefusal);
  expect(read).not.toHaveBeenCalled();
});

test.each([
  ['<svg xmlns="a"><g/></svg>', '<svg width="300" height="150" xmlns="a"><g/></svg>'],
  ['<svg width="100%" height="40" stroke-width="2">', '<svg width="300" height="40" stroke-width="2">'],
  ['<svg width="9" height="9">', '<svg width="9" height="9">'],
  ['<svg viewBox="0 0 9 9">', '<svg viewBox="0 0 9 9">'],
])('of the drawing %s browsers always show the same part', (text, sized) => {
  expect(with_size(text)).toBe(sized);
});
