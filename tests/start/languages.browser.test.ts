import type { Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { at_rest, open_page } from '../support/browser.ts';
import { button, open_editor } from '../support/editor.ts';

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

test('the language chosen last wins over one that is still loading, and undo by key works after a switch', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const choose = async (language: RegExp) => {
    await button(page, 'Settings').click();
    await page.getByText('Language', { exact: true }).hover();
    await page.getByText(language).click();
  };
  const requested = new Promise<Route>((done) => void page.route('**/zh_TW-*.js', done));
  await choose(/繁體中文/);
  const slow_pack = await requested;
  await choose(/^English/);
  await slow_pack.continue();
  // The editor waits for the same module, and has asked first.
  await page.evaluate(`import(${JSON.stringify(slow_pack.request().url())})`);
  await at_rest(page);
  expect(await page.evaluate(() => localStorage.getItem('language'))).toBe('en');

  await choose(/繁體中文/);
  await page.locator('html[lang=zh-Hant]').waitFor({ state: 'attached' });
  // Nothing has been changed yet in the project that the editor opened by itself.
  await page.locator('.sprite-panel').getByText('維莫拉跳跳').first().waitFor();
  const number = page.locator('.blocklySvg').getByText('0.2');
  await number.click({ force: true });
  await page.keyboard.type('7');
  await page.keyboard.press('Enter');
  await number.waitFor({ state: 'detached' });
  await page.keyboard.press('Control+z');
  await number.waitFor();
});
