import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open_page } from '../support/browser.ts';

const save = (page: Page, id: string) => page.evaluate((id) => window.resource_manager.save_to_indexed_db(id, id), id);
const read = (page: Page, id: string) => page.evaluate((id) => window.resource_manager.get_from_indexed_db(id), id);

test('a page that opens another project keeps the sounds of other open pages, and clears up after closed ones', async () => {
  await using opened = await open_page('dev/assets/');
  const { page } = opened;
  const open_another = async () => {
    const another = await page.context().newPage();
    await another.goto(page.url());
    return another;
  };
  const neighbour = await open_another();
  const closed = await open_another();
  expect(await save(page, 'own')).toBe(true);
  await save(neighbour, 'neighbour');
  await save(closed, 'closed');
  await closed.close();
  const reset_and_read = async (id: string) => {
    await page.evaluate(() => window.resource_manager.reset());
    return read(page, id);
  };
  expect(await reset_and_read('own')).toBeNull();
  // The browser takes a moment to notice that a page is gone.
  await expect.poll(() => reset_and_read('closed')).toBeNull();
  expect(await read(neighbour, 'neighbour')).toBe('neighbour');
});
