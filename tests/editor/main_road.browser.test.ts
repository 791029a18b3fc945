import { buffer } from 'node:stream/consumers';
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { at_rest } from '../support/browser.ts';
import { button, open_editor } from '../support/editor.ts';

const scripts = (page: Page) => page.locator('.block-workspace .blocklyBlockCanvas').first();

async function place_of(element: Locator) {
  const { x = 0, y = 0 } = (await element.boundingBox()) ?? {};
  return { x, y };
}

/** Drags a block out of the toolbox until its word stands right under the other one. */
async function drag_block_under(page: Page, word: string, upper_word: string) {
  const from = await place_of(page.locator('.blocklyFlyout').getByText(word, { exact: true }).first());
  await page.mouse.move(from.x + 2, from.y + 2);
  await page.mouse.down();
  await page.mouse.move(1200, 500, { steps: 5 });
  // The toolbox has made way for the scripts.
  const upper = await place_of(scripts(page).getByText(upper_word, { exact: true }));
  await page.mouse.move(upper.x + 2, upper.y + 38, { steps: 5 });
  await page.mouse.up();
}

const picture_of_stage = async (page: Page) =>
  (await page.locator('#theater-panel canvas').screenshot()).toString('base64');

async function choose_in_file_menu(page: Page, entry: string) {
  await button(page, 'File').click();
  await page.getByText(entry, { exact: true }).click();
  await page.mouse.move(1000, 700);
}

const LONG_WAY = { timeout: 120_000 };

test('a child opens a project, gives the actor a step, runs it, saves it and opens it again', LONG_WAY, async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await page.getByText('Motion', { exact: true }).click();
  await at_rest(page);
  await drag_block_under(page, 'move', 'wait');
  await scripts(page).getByText('steps').waitFor();

  const at_start = await picture_of_stage(page);
  await button(page, 'Start').click();
  await button(page, 'Stop').waitFor();
  await expect.poll(() => picture_of_stage(page)).not.toBe(at_start);
  // Keys are for the program; they press no button.
  await page.keyboard.press('Space');
  await button(page, 'Stop').click();
  await button(page, 'Start').waitFor();
  await expect.poll(() => picture_of_stage(page)).toBe(at_start);

  const download = page.waitForEvent('download');
  await choose_in_file_menu(page, 'Save to local');
  const saved = await download;
  const name = saved.suggestedFilename();
  expect(name).toBe('New project.tpx4');
  const file = { name, mimeType: 'application/json', buffer: await buffer(await saved.createReadStream()) };

  await choose_in_file_menu(page, 'New Project');
  await button(page, 'New Blank Project').click();
  await scripts(page).getByText('steps').waitFor({ state: 'detached' });

  const chooser = page.waitForEvent('filechooser');
  await choose_in_file_menu(page, 'Open Local File');
  await (await chooser).setFiles(file);
  await scripts(page).getByText('steps').waitFor();
  expect(problems).toEqual([]);
});
