import { text as read_text } from 'node:stream/consumers';
import type { Page } from 'playwright-core';
import { expect, vi } from 'vitest';
import type { Point } from '#document/project_document.ts';
import { OUT_PLACE } from '#runtime/testing/program_project.ts';
import { open_page, type Services, speak_english } from './browser.ts';
import { editor_is_ready } from './editor.ts';

/** Opens the editor with the project that a file holds. */
export async function open_project(body: string, before_load?: (page: Page, services: Services) => Promise<unknown>) {
  const prepare = async (page: Page, services: Services) => {
    await speak_english(page);
    await before_load?.(page, services);
    await page.route('**/program.tpx4', (route) => route.fulfill({ body, contentType: 'application/json' }));
  };
  const opened = await open_page('?tpx_url=program.tpx4', { prepare, viewport: { width: 1440, height: 900 } });
  await editor_is_ready(opened.page);
  return opened;
}

export const press_start = (page: Page) => page.getByRole('button', { name: 'Start', exact: true }).click();

const UPRIGHT_STAGE = { width: 620, height: 900 };

/** Where a place of the stage is in the page. */
export async function page_point(page: Page, { x, y }: Point, stage = UPRIGHT_STAGE): Promise<Point> {
  const view = await page.locator('#theater-panel canvas').first().boundingBox();
  if (!view) throw new Error('There is no stage.');
  const factor = view.width / stage.width;
  return { x: view.x + (stage.width / 2 + x) * factor, y: view.y + (stage.height / 2 - y) * factor };
}

/** What the program has noted so far, as its monitor exports it. */
export async function read_out(page: Page, place = OUT_PLACE, stage = UPRIGHT_STAGE) {
  const { x, y } = await page_point(page, { x: place.x + 165, y: place.y - 24 }, stage);
  // The monitor takes presses only when it has been drawn, and none when the program has ended.
  const download = await vi.waitFor(async () => {
    const [begun] = await Promise.all([page.waitForEvent('download', { timeout: 5000 }), page.mouse.click(x, y)]);
    return begun;
  });
  expect(download.suggestedFilename()).toBe('out.txt');
  const file = await read_text(await download.createReadStream());
  return file.replace('\uFEFF', '').split('\n');
}
