import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { notice, open_page, speak_english } from '../../tests/support/browser.ts';

declare const notices: string[];

const open_kit = () => open_page('dev/ui_kit/', { prepare: speak_english });

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();
const blur_marks = (page: Page) =>
  page
    .locator('#tavlon_main_container')
    .evaluate((column) => (column as HTMLElement).className.split(' ').filter((name) => name === 'blur').length);

test('a chosen theme colours the whole page and is there after a reload', async () => {
  await using opened = await open_kit();
  const { page, problems } = opened;
  const look = () =>
    page.evaluate(() => ({
      stored: localStorage.getItem('tavlon_theme_id'),
      kit: document.body.dataset.theme,
      styles: document.querySelectorAll('#tavlon_color_theme_style').length,
      main_button: getComputedStyle(document.querySelector('.ZUI-button-primary') as Element).backgroundColor,
    }));
  await page.locator('.states').waitFor();
  const orange = { stored: 'theme/orange', kit: 'theme/orange', styles: 1, main_button: 'rgb(255, 123, 46)' };
  await expect.poll(look).toEqual(orange);
  await press(page, 'Yellow');
  const yellow = { stored: 'theme/yellow', kit: 'theme/yellow', styles: 1, main_button: 'rgb(255, 219, 41)' };
  await expect.poll(look).toEqual(yellow);
  await page.reload();
  await page.locator('.states').waitFor();
  await expect.poll(look).toEqual(yellow);
  expect(problems).toEqual([]);
});

test('the same notice stands there once, and goes by itself', async () => {
  await using opened = await open_kit();
  const { page } = opened;
  const name = page.getByRole('textbox', { name: 'Project name' });
  await page.clock.install({ time: 0 });
  await page.clock.pauseAt(3_600_000);
  for (const _ of ['first', 'again']) {
    await name.fill('');
    await name.blur();
    await expect.poll(() => name.inputValue()).toBe('New project');
  }
  await expect.poll(() => page.locator('.toasts .toast').allInnerTexts()).toEqual(['Please enter name.']);
  await page.clock.resume();
  await page.locator('.toasts .toast').waitFor({ state: 'detached' });
});

test('a dialog that cannot be loaded says so, and opens once the network is back', async () => {
  await using opened = await open_kit();
  const { page } = opened;
  const dialog = page.getByRole('dialog', { name: 'Version lower than V4.0' });
  await page.locator('.states').waitFor();
  await page.route('**/open_v3_dialog*', (route) => route.abort());
  await press(page, 'Loaded when needed');
  await notice(page, 'Something wrong with the network');
  await expect.poll(() => dialog.count()).toBe(0);
  await page.unroute('**/open_v3_dialog*');
  await press(page, 'Loaded when needed');
  await dialog.waitFor();
  await expect.poll(() => dialog.evaluate((card) => getComputedStyle(card).padding)).toBe('40px 40px 24px');
});

test('a question is answered once, and leaves the editor as blurred as it was', async () => {
  await using opened = await open_kit();
  const { page } = opened;
  const answers = () => page.evaluate(() => notices.filter((said) => said === 'Cancel' || said === 'Delete'));
  await press(page, 'Two answers');
  await expect.poll(() => blur_marks(page)).toBe(0);
  await page.getByRole('button', { name: 'Cancel', exact: true }).last().press('Enter');
  await expect.poll(answers).toEqual(['Cancel']);

  await press(page, 'Two answers');
  await page.getByRole('dialog').press('Enter');
  await expect.poll(answers).toEqual(['Cancel', 'Delete']);
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);

  await press(page, 'Two answers');
  await page.getByRole('dialog').press('Escape');
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);

  await press(page, 'One line of text');
  await expect.poll(() => blur_marks(page)).toBe(1);
  await page.getByRole('dialog').getByRole('textbox').press('Enter');
  await expect.poll(() => blur_marks(page)).toBe(0);
});

test('a context menu near the lower edge opens upwards, and a disabled item only closes it', async () => {
  await using opened = await open_kit();
  const { page } = opened;
  const area = page.getByText('Right click');
  await area.scrollIntoViewIfNeeded();
  await page.evaluate(() => scrollBy(0, -10_000));
  const box = await area.boundingBox();
  await page.evaluate((bottom) => scrollTo(0, bottom - innerHeight + 4), (box?.y ?? 0) + (box?.height ?? 0));
  await area.click({ button: 'right', position: { x: 10, y: 40 } });
  const menu = page.locator('.context-menu-frame .ZUI-menu');
  const place = await menu.boundingBox();
  expect((place?.y ?? 0) + (place?.height ?? 0)).toBeLessThanOrEqual(800);
  expect(place?.y).toBeGreaterThanOrEqual(0);
  await menu.getByText('Create Group').click({ force: true });
  await menu.waitFor({ state: 'detached' });
  expect(await page.locator('.toasts .toast').count()).toBe(0);
});

test('characters that are still being composed are no change; the finished text is one', async () => {
  await using opened = await open_kit();
  const { page } = opened;
  const name = page.getByRole('textbox', { name: 'Project name' });
  await name.fill('');
  const keyboard = await page.context().newCDPSession(page);
  for (const text of ['n', 'ni', 'nih'])
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  await expect.poll(() => name.inputValue()).toBe('nih');
  await keyboard.send('Input.insertText', { text: '你好' });
  await expect.poll(() => page.getByText('Changes told').innerText()).toBe('Changes told: , 你好');
});

test('a menu can be used with the keyboard alone', async () => {
  await using opened = await open_kit();
  const { page } = opened;
  const opener = page.getByRole('button', { name: 'on_parent_click' });
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  await opener.press('ArrowDown');
  await expect.poll(focused).toBe('Language');
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('ArrowRight');
  await expect.poll(focused).toBe('Yellow');
  await page.keyboard.press('Escape');
  await expect.poll(focused).toBe('Theme');
  await page.keyboard.press('Escape');
  await expect.poll(focused).toBe('on_parent_click');
  const entry = page.getByRole('menuitem', { name: 'Language' });
  await expect.poll(() => entry.count()).toBe(0);

  await opener.click();
  await expect.poll(() => entry.count()).toBe(1);
  await page.keyboard.press('Escape');
  await expect.poll(() => entry.count()).toBe(0);
});
