import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open_page, remember } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';

test('an update is announced once, and the environment check sees the network go', async () => {
  const prepare = async (page: Page) =>
    void (await remember(page, { language: 'en', release_notes_version: '4.11.9' }));
  await using opened = await open_page('', { prepare });
  const { page, problems } = opened;
  // The machine may have no network. Only a connection that is slowed down counts as one then.
  const session = await page.context().newCDPSession(page);
  const conditions = { offline: false, latency: 1, downloadThroughput: -1, uploadThroughput: -1 };
  await session.send('Network.emulateNetworkConditions', conditions);
  await page.getByRole('heading', { name: 'Tavlon 4.11.15 release notes' }).waitFor();
  await page.waitForFunction(() => localStorage.getItem('release_notes_version') === '4.11.15');
  await button(page, 'Open an example').click();
  await expect.poll(() => page.locator('#tavlon_header input').inputValue()).not.toBe('New project');

  await page.locator('#header-setting-btn').click();
  await page.getByRole('menuitem', { name: 'Device Detect' }).click();
  await page.getByText(/Current network speed is \d/).waitFor();
  await page.context().setOffline(true);
  await button(page, 'Retry').click();
  await page.getByText('No Network').waitFor();
  expect(problems.filter((problem) => !problem.includes('ERR_INTERNET_DISCONNECTED'))).toEqual([]);
});
