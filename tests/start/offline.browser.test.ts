import { expect, test } from 'vitest';
import { open_page } from '../support/browser.ts';

test('a browser in which the editor was opened once opens it without a network', async () => {
  await using opened = await open_page('', { serviceWorkers: 'allow' });
  const { page, services } = opened;
  const editor = page.locator('#tavlon_main_container');
  await editor.waitFor({ state: 'attached' });
  const is_kept = () => page.evaluate(async () => Boolean(await caches.match('./')));
  await expect.poll(is_kept).toBe(true);
  await services[Symbol.asyncDispose]();
  await page.reload();
  await editor.waitFor({ state: 'attached' });
  expect(await page.evaluate(async () => (await fetch('./asset/loading/loader.svg')).ok)).toBe(true);
});
