import { expect, test } from 'vitest';
import { open_page } from '../support/browser.ts';

test('a browser in which the editor was opened once opens it without a network or on one that stalls, and outlasts an update', async () => {
  await using opened = await open_page('', { serviceWorkers: 'allow' });
  const { page, services } = opened;
  const editor = page.locator('#tavlon_main_container');
  await editor.waitFor({ state: 'attached' });
  const is_kept = () => page.evaluate(async () => Boolean(await caches.match('./')));
  await expect.poll(is_kept).toBe(true);
  const built = await page.evaluate(async () => {
    const files = await (await caches.open('tavlon')).keys();
    return files.map(({ url }) => new URL(url).pathname).find((path) => /^\/assets\/.+\.js$/.test(path)) ?? '';
  });
  services.set_fault(built, { status: 404 });
  await expect.poll(() => page.evaluate(async (path) => (await fetch(path)).ok, built)).toBe(true);
  // A line that holds everything back says nothing.
  const stall = (path: string) => services.set_fault(path, { until: new Promise(() => {}) });
  ['/', '/boot.js', '/client_config.json', built].forEach(stall);
  await page.reload();
  await editor.waitFor({ state: 'attached' });
  await services[Symbol.asyncDispose]();
  await page.reload();
  await editor.waitFor({ state: 'attached' });
  expect(await page.evaluate(async () => (await fetch('./asset/loading/loader.svg')).ok)).toBe(true);
});
