import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ProjectDocument, StyleRecord } from '#document/project_document.ts';
import { program_project } from '#runtime/testing/program_project.ts';
import { paint_style, painter_button, show_styles } from '../features/painter/painter_page.ts';
import { notice } from '../support/browser.ts';
import { can_leave, save_to_local } from '../support/editor.ts';
import { endless_drawing } from '../support/endless_drawing.ts';
import { open_project } from '../support/program.ts';
import { stage_colour } from '../support/stage_colour.ts';

const svg_url = (svg: string) => `data:image/svg+xml;base64,${btoa(svg)}`;
const svg_of = (content: string, namespace = ' xmlns="http://www.w3.org/2000/svg"') =>
  `<svg${namespace} width="90" height="90">${content}</svg>`;
const drawing = (content: string) => svg_url(svg_of(content));
/** As some programs save it. */
const utf_16 = (svg: string) =>
  `data:image/svg+xml;base64,${Buffer.from(`\uFEFF${svg}`, 'utf16le').toString('base64')}`;

const area = 'width="90" height="90" fill="#0f0"';
const motion = '<animate attributeName="rx" to="20" dur="1s" repeatCount="indefinite"/>';
const animated = `<rect width="300" height="150" fill="#0f0">${motion}</rect>`;
const blur = '<feGaussianBlur stdDeviation="20"/>'.repeat(60);
const shifted = `<filter id="a"><feOffset/></filter><rect ${area} filter="url(#a)"/>`;
const curves = Array.from({ length: 600 }, (_, at) => `T${(at * 37) % 90} ${(at * 53) % 90}`).join('');
const tangle = `<path id="a" d="M0 0${curves}" fill="none" stroke="#0f0" stroke-width="9" stroke-linejoin="round"/>`;
/** In a few kilobytes. */
const letters = `<text x="${'0 '.repeat(4000)}" y="90" font-size="200" fill="#0f0">${'@'.repeat(4000)}</text>`;
/** Too large to be drawn at the size at which it is tried out, where it costs nothing. */
const vast = '<filter id="a" x="-10" y="-10" width="30" height="30">';
const images = {
  endless: svg_url(endless_drawing),
  another: svg_url(`${endless_drawing} `),
  shifted: drawing(shifted),
  moving: svg_url(`<svg width="300" height="150" xmlns="http://www.w3.org/2000/svg">${animated}</svg>`),
  tangled: utf_16(svg_of(`<rect ${area}/>${tangle}${'<use href="#a"/>'.repeat(19)}`)),
  slow: drawing(`<rect ${area}/><filter id="a">${blur}</filter><rect width="9" height="9" filter="url(#a)"/>`),
  vast: drawing(`<rect ${area}/>${vast}${blur}${blur}</filter><rect width="90" height="90" filter="url(#a)"/>`),
  lettered: drawing(letters),
};

test('what takes too long to draw is named, and costs the rest of a project nothing', async () => {
  const project: ProjectDocument = JSON.parse(
    program_project({ scene: Object.fromEntries(Object.keys(images).map((name) => [name, []])) }),
  );
  const { styles, actors } = project.theatre;
  const { blue } = styles;
  delete styles.blue;
  for (const [index, [name, url]] of Object.entries(images).entries()) {
    styles[name] = { ...blue, id: name, name, url } as StyleRecord;
    Object.assign(actors[name] ?? {}, { styles: [name], x: 0, y: 300 - 120 * index });
  }
  // Old programs leave the namespace out, and some drawings name no size.
  const file = JSON.stringify(project)
    .replace(images.shifted, svg_url(svg_of(shifted, '')))
    .replace(images.moving, svg_url(`<svg xmlns="http://www.w3.org/2000/svg">${animated}</svg>`));
  await using opened = await open_project(file);
  const { page, problems } = opened;
  // Nobody waits for the others.
  await notice(page, 'endless · They take too long to draw');
  await notice(page, 'another · They take too long to draw');
  for (const y of [60, -60, -180, -300]) await expect.poll(() => stage_colour(page, { x: 0, y })).toBe('#0f0');

  // In a panel they would be drawn again and again, or for minutes.
  const expect_bitmap = async (image: Locator) => {
    const shown = await image.first().getAttribute('src');
    expect(atob(shown?.split(',')[1] ?? '')).toContain('data:image/webp');
  };
  for (const name of ['moving', 'tangled', 'slow', 'vast', 'lettered']) {
    await expect_bitmap(page.locator('.entity', { hasText: name }).locator('img'));
  }
  await show_styles(page, '.entity:has-text("moving")');
  await paint_style(page);
  await expect_bitmap(page.locator('.painter-frame img'));
  await painter_button(page, 'Close').click();

  expect(await can_leave(page)).toBe(true);
  expect((await save_to_local(page)).theatre.styles).toMatchObject(styles);
  expect(problems).toEqual([]);
});
