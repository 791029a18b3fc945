/*
 * Walks one project through the editor in a browser page: a block is dragged out of the flyout,
 * the project is saved, replaced by a new one and opened again. The downloaded bytes are held in
 * memory and handed to the file chooser, so the block seen at the end has come back from the saved
 * file.
 */
import { buffer } from 'node:stream/consumers';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open_page } from './browser.ts';

/**
 * The flyout shows the same block texts, so the search is kept to the canvas of the workspace.
 */
const scripts = (page: Page) => page.locator('.block-workspace .blocklyBlockCanvas').first();

async function choose_in_file_menu(page: Page, entry: string) {
  await page.getByRole('button', { name: 'File', exact: true }).click();
  await page.getByText(entry, { exact: true }).click();
  await page.mouse.move(1000, 700);
}

test('a new project takes a block, is saved, and is the same when it is opened again', async () => {
  const prepare = async (page: Page) => void (await page.addInitScript(() => localStorage.setItem('language', 'en')));
  await using opened = await open_page('', { prepare, viewport: { width: 1440, height: 900 } });
  const { page, problems } = opened;
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  await page.locator('#mask').waitFor({ state: 'detached' });

  await page.getByText('Motion', { exact: true }).click();
  const block = await page.locator('.blocklyFlyout').getByText('steps').first().boundingBox();
  await page.mouse.move((block?.x ?? 0) + 5, (block?.y ?? 0) + 5);
  await page.mouse.down();
  await page.mouse.move(1200, 500, { steps: 5 });
  await page.mouse.up();
  await scripts(page).getByText('steps').waitFor();

  // Listening starts before the click, since an event fired earlier would be missed. The file
  // chooser below is awaited in the same order.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  const saved = await download;
  const file = {
    name: saved.suggestedFilename(),
    mimeType: 'application/json',
    buffer: await buffer(await saved.createReadStream()),
  };
  expect(file.name).toBe('New project.tpx4');

  await choose_in_file_menu(page, 'New Project');
  // The old step must be gone first, or the last wait would be met by it.
  await scripts(page).getByText('steps').waitFor({ state: 'detached' });
  await scripts(page).getByText('costume').waitFor();

  const chooser = page.waitForEvent('filechooser');
  await choose_in_file_menu(page, 'Open Local File');
  await (await chooser).setFiles(file);
  await scripts(page).getByText('steps').waitFor();
  expect(problems).toEqual([]);
});
