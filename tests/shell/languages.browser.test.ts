import { expect, test } from 'vitest';
import { open_page } from '../support/browser.ts';

test('a language that cannot be fetched leaves the old one, and comes when it is chosen again', async () => {
  await using opened = await open_page('dev/ui_kit/');
  const { page } = opened;
  const lang = () => page.evaluate(() => [document.documentElement.lang, localStorage.getItem('language')]);
  await page.route('**/en_US-*.js', (route) => route.abort());
  const failed = page.waitForEvent('requestfailed');
  await page.getByRole('button', { name: 'en', exact: true }).click();
  await failed;
  expect(await lang()).toEqual(['zh', 'zh']);
  await page.unroute('**/en_US-*.js');
  await page.getByRole('button', { name: 'en', exact: true }).click();
  await page.locator('html[lang=en]').waitFor({ state: 'attached' });
  expect(await lang()).toEqual(['en', 'en']);
});
