import { text as read_text } from 'node:stream/consumers';
import type { BrowserContextOptions, Page } from 'playwright-core';
import type { ProjectDocument } from '#document/project_document.ts';
import { at_rest, open_page, speak_english } from './browser.ts';

/** Waits until the editor takes presses, and its texts and blocks have the size that they keep. */
export async function editor_is_ready(page: Page) {
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  // Dialogs take no presses in their first moment.
  await page.locator('#mask').waitFor({ state: 'detached' });
  // The stage comes after the blocks, and then hears of presses.
  await page.locator('#theater-panel canvas[style*=touch-action]').waitFor({ state: 'attached' });
  // The editor names its font late, and does not wait for it.
  await page.waitForFunction(() => [...document.fonts].some(({ family }) => family.includes('Noto Sans SC')));
  await at_rest(page);
}

/** Opens the editor in English with its new project, as large as most screens show it. */
export async function open_editor(options: BrowserContextOptions = {}) {
  const opened = await open_page('', { prepare: speak_english, viewport: { width: 1440, height: 900 }, ...options });
  await editor_is_ready(opened.page);
  return opened;
}

export const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** A press on a category that is open would close it. */
export async function open_category(page: Page, name: string | RegExp) {
  const row = page.getByRole('treeitem', { name }).first();
  if ((await row.getAttribute('aria-selected')) !== 'true') await row.click();
}

export const x_field = (page: Pick<Page, 'getByRole'>) => page.getByRole('textbox', { name: 'x', exact: true });

/** Moves the selected actor. */
export async function move_actor(page: Page, x: number) {
  await x_field(page).fill(String(x));
  await page.keyboard.press('Enter');
}

export async function choose_in_menu(page: Page, menu: string, entry: string) {
  await button(page, menu).click();
  await page.getByRole('menuitem', { name: entry, exact: true }).click();
}

/** The project as its downloaded file holds it. */
export async function save_to_local(page: Page): Promise<ProjectDocument> {
  const [file] = await Promise.all([page.waitForEvent('download'), choose_in_menu(page, 'File', 'Save to local')]);
  return JSON.parse(await read_text(await file.createReadStream()));
}

/** Whether the browser would close the page without a question. */
export const can_leave = (page: Page) =>
  page.evaluate(() => dispatchEvent(new Event('beforeunload', { cancelable: true })));
