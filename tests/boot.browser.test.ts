import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { open_page } from './browser.ts';

test.each([
  ['en-US', 'Loading program...', 'Offline Open', 'Opening in offline mode...'],
  ['zh-CN', '努力加载程序中...', '离线打开', '正在进入“离线模式”...'],
])('while the editor loads, a browser in %s reads "%s"', async (locale, loading, link, offline) => {
  const prepare = async (page: Page) => void (await page.route('**/client_config.json', () => {}));
  await using opened = await open_page('', { locale, prepare });
  const { page } = opened;
  const text = page.locator('#text');
  expect(await text.innerText()).toBe(`\u00a0\u00a0${loading}\n${link}`);
  await page.getByText(link).click();
  expect(await text.innerText()).toBe(`\u00a0\u00a0${offline}`);
});
