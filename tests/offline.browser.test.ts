/*
 * Checks that the editor starts from the browser's cache. The page registers the service worker
 * and asks it to store the app, the test waits until the needed files are there, then the services
 * are shut down and the page is loaded again.
 */
import { expect, test, vi } from 'vitest';
import { open_page } from './browser.ts';

test('a browser that has kept the editor opens it without a network', async () => {
  await using opened = await open_page();
  const { page, services } = opened;
  await page.locator('#tavlon_main_container').waitFor({ state: 'attached' });
  await page.evaluate(async () => {
    await navigator.serviceWorker.register('./tavlon.sw?publicPath=./');
    const { active } = await navigator.serviceWorker.ready;
    active?.postMessage('cache_app');
  });
  // The files come into the cache one by one; the page needs those that it has loaded.
  const has_needed_files = async () => {
    // Resource entries do not include the document itself, so './' is added by hand below.
    const loaded = performance.getEntriesByType('resource').map(({ name }) => name);
    const needed = ['./', './client_config.json', ...loaded.filter((name) => name.includes('/assets/'))];
    // A miss gives undefined, so a single absent file makes the whole answer false.
    return (await Promise.all(needed.map((address) => caches.match(address)))).every(Boolean);
  };
  await vi.waitFor(async () => expect(await page.evaluate(has_needed_files)).toBe(true), { timeout: 30_000 });
  await services[Symbol.asyncDispose]();
  await page.reload();
  await page.locator('#tavlon_main_container').waitFor({ state: 'attached' });
});
