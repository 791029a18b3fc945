/*
 * Checks what the boot page shows before the editor has taken over: its loading text, its error
 * texts and its language. Each test passes a `prepare` hook to `open_page` that holds, fails or
 * alters something, so the page stays in a state that would otherwise pass too quickly to see. The
 * tests then read the page with waits and polls, because the texts appear at their own pace.
 */
import type { Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { open_page, remember, type Services } from '../support/browser.ts';

test.each([
  ['en-US', 'Loading program...', 'Offline Open', 'Opening in offline mode...'],
  ['zh-CN', '努力加载程序中...', '离线打开', '正在进入“离线模式”...'],
])(
  'while the editor loads, the page reads in %s "%s", and only the desktop offers "%s"',
  async (locale, loading, link, offline) => {
    // The empty handler neither answers nor aborts the request, so the settings stay pending and
    // the loading text stays up for as long as the test needs.
    const prepare = async (page: Page) => void (await page.route('**/client_config.json', () => {}));
    await using browser = await open_page('', { locale, prepare });
    // The exact match also proves that the browser gets no offline link, since a link would add a
    // second line, as it does for the desktop below.
    await expect.poll(() => browser.page.locator('#text').innerText()).toBe(`\u00a0\u00a0${loading}`);
    await using desktop = await open_page('', { locale, prepare, userAgent: 'electron_for_tavlon4/4.11.15' });
    const { page } = desktop;
    const text = page.locator('#text');
    await expect.poll(() => text.innerText()).toBe(`\u00a0\u00a0${loading}\n${link}`);
    await page.getByText(link).click();
    await expect.poll(() => text.innerText()).toBe(`\u00a0\u00a0${offline}`);
  },
);

test('without its settings the editor stays on the boot page and says what is wrong', async () => {
  const prepare = (_page: Page, services: Services) => services.set_fault('/client_config.json', { status: 500 });
  await using opened = await open_page('', { prepare });
  await opened.page.getByText('its settings did not load').waitFor();
  // The fault has to go before the click, or the second try would meet the same status 500.
  opened.services.set_fault('/client_config.json', undefined);
  await opened.page.getByRole('button', { name: 'Try again' }).click();
  await opened.page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
});

test('a browser that is too old is told which one it takes', async () => {
  // An init script runs before the page's own scripts, so `AbortSignal.any` is already gone when
  // they look for it.
  const prepare = (page: Page) => page.addInitScript(() => Reflect.deleteProperty(AbortSignal, 'any'));
  await using opened = await open_page('', { prepare });
  await opened.page.getByText('Safari 17.4').waitFor();
  // The editor's files fail later, and leave it there.
  await expect.poll(() => opened.problems).not.toEqual([]);
  await opened.page.getByText('Safari 17.4').waitFor();
});

test('whoever follows an invitation sees no empty editor while the answer is awaited', async () => {
  let answer: (() => Promise<void>) | undefined;
  const prepare = async (page: Page) => {
    await page.route('**/add-collaborator', (route) => {
      // Keeps the request open and hands its answer to the test, which decides when the waiting
      // ends.
      answer = () => route.fulfill({ status: 500 });
    });
  };
  await using opened = await open_page('?invite_code=ABC123', { prepare });
  // `answer` is set once the request has arrived, so from here on the page is known to be waiting.
  // `isVisible` below looks just once and does not wait.
  await vi.waitUntil(() => answer);
  const loader = opened.page.locator('#tavlon-loader-wrap');
  expect(await loader.isVisible()).toBe(true);
  await answer?.();
  await loader.waitFor({ state: 'detached' });
});

// An unknown code changes what is shown but not what is stored: with "xx" the page turns to "zh",
// while `language` in the storage still reads "xx".
test.each([
  ['fr', 'fr'],
  ['xx', 'zh'],
])('with the language "%s" remembered the page is in "%s"', async (code, lang) => {
  const prepare = async (page: Page) => {
    await remember(page, { language: code });
  };
  await using opened = await open_page('', { prepare });
  await opened.page.locator(`html[lang=${lang}]`).waitFor({ state: 'attached' });
  await expect.poll(() => opened.page.evaluate(() => localStorage.getItem('language'))).toBe(code);
  expect(opened.problems).toEqual([]);
});
