import { buffer } from 'node:stream/consumers';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { drag_block } from '../support/drag_block.ts';
import { button, open_editor } from '../support/editor.ts';

const scripts = (page: Page) => page.locator('.block-workspace .blocklyBlockCanvas').first();

const image_of_stage = async (page: Page) =>
  (await page.locator('#theater-panel canvas').screenshot()).toString('base64');

async function choose_in_file_menu(page: Page, entry: string) {
  await button(page, 'File').click();
  await page.getByText(entry, { exact: true }).click();
  await page.mouse.move(1000, 700);
}

test('a child opens a project, gives the actor a step, runs it, saves it and opens it again', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await page.getByText('Motion', { exact: true }).click();
  await drag_block(page, 'self_go_forward', { below: 'wait' });
  await scripts(page).getByText('steps').waitFor();

  const at_start = await image_of_stage(page);
  await button(page, 'Start').click();
  await button(page, 'Stop').waitFor();
  await expect.poll(() => image_of_stage(page)).not.toBe(at_start);
  // Keys are for the program; they press no button, nor the one that was clicked last.
  await button(page, 'Grid').click();
  await page.keyboard.press('Space');
  await button(page, 'Grid').click();
  await button(page, 'Stop').click();
  await button(page, 'Start').waitFor();
  await expect.poll(() => image_of_stage(page)).toBe(at_start);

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
