import { buffer } from 'node:stream/consumers';
import UPNG from 'upng-js';
import { expect, test } from 'vitest';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { text } from '#vorn/testing';
import { at_rest } from '../../support/browser.ts';
import { button, open_editor } from '../../support/editor.ts';
import { open_project } from '../../support/program.ts';

test("a script's image is twice its size, transparent around it, and has its icon and words", async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const script = page.locator('.blocklySvg .blocklyBlockCanvas > .blocklyBlock');
  await script.click({ button: 'right', position: { x: 80, y: 20 } });
  await page.getByText('Script Picture').click();
  const begun = page.waitForEvent('download');
  await button(page, 'Download').click();
  const download = await begun;
  expect(download.suggestedFilename()).toBe('Blocks.png');

  const image = UPNG.decode(new Uint8Array(await buffer(await download.createReadStream())).buffer);
  const drawn = await script.evaluate((group: SVGGElement) => {
    const { width, height } = group.getBBox();
    return { width, height };
  });
  expect(image.width / drawn.width).toBeCloseTo(2, 0.5);
  expect(image.height / drawn.height).toBeCloseTo(2, 0.5);
  const pixels = new Uint8Array(UPNG.toRGBA8(image)[0] as ArrayBuffer);
  const at = (x: number, y: number) => [...pixels.subarray(4 * (y * image.width + x)).slice(0, 4)];
  const is_white = (x: number, y: number) => at(x, y).every((channel) => channel > 240);
  expect(at(0, image.height - 1)[3]).toBe(0);
  // The start sign is cut out of the head's white disc.
  expect([is_white(16, 42), is_white(42, 42)]).toEqual([true, false]);
  expect(Array.from({ length: 200 }, (_, x) => is_white(110 + x, 46)).filter(Boolean).length).toBeGreaterThan(20);
  expect(problems).toEqual([]);
});

test("a step's image has its note beside it, and leaves that clear of the one above in the workspace", async () => {
  const project = JSON.parse(
    program_project({ scene: { hero: [[note_out(text('first')), note_out(text('second'))]] } }),
  );
  const { blocks } = project.theatre.actors.hero.block_data_json;
  for (const block of Object.values<{ type: string; comment: string }>(blocks)) {
    if (block.type === 'lists_append') block.comment = 'It is explained here';
  }
  await using opened = await open_project(JSON.stringify(project));
  const { page, problems } = opened;
  await page.locator('.entity', { hasText: 'hero' }).click();
  await at_rest(page);
  const step = page.locator('.blocklyBlock:has(> .blocklyBlockNote)').last();
  const [body, note] = [step.locator('> .blocklyPath'), step.locator('> .blocklyBlockNote > g')];
  const place = await note.boundingBox();
  const start = await body.boundingBox();
  if (!place || !start) throw new Error('The step is not seen.');

  await body.click({ button: 'right', position: { x: 8, y: 14 } });
  await page.getByText('Script Picture').click();
  const image = page.getByAltText('block_image.png');
  await at_rest(page);
  expect(await image.evaluate((shown: HTMLImageElement) => shown.naturalWidth)).toBeLessThan(
    place.x + place.width - start.x,
  );
  expect(await note.boundingBox()).toEqual(place);
  expect(problems).toEqual([]);
});

test('a script of 300 blocks is drawn as large as any other', async () => {
  const steps = Array.from({ length: 300 }, () => note_out(text('step')));
  await using opened = await open_project(program_project({ scene: { hero: [steps] } }));
  const { page } = opened;
  await page.locator('.entity', { hasText: 'hero' }).click();
  await at_rest(page);
  const first = page.locator('.blocklySvg .blocklyBlockCanvas > .blocklyBlock > .blocklyPath');
  const drawn = await first.evaluate((path: SVGPathElement) => path.getBBox().width);
  await first.click({ button: 'right', position: { x: 8, y: 14 } });
  await page.getByText('Script Picture').click();
  const image = page.getByAltText('block_image.png');
  expect(await image.evaluate((shown: HTMLImageElement) => shown.naturalWidth)).toBeGreaterThanOrEqual(drawn);
});
