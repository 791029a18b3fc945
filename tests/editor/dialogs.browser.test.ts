import { expect, test } from 'vitest';
import { double_click_at } from '../support/browser.ts';
import { button, choose_in_menu, open_editor, save_to_local } from '../support/editor.ts';

declare const __TAVLON_TEST__: { load_tpx_by_url(url: string): void };

test('Enter and Escape answer the dialog on top, unless they end a name that was being typed when it came', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  // As from a co-editor, a question comes by itself: here, whether to open a project of a newer version.
  const newer = { ...(await save_to_local(page)), version: 99 };
  const project_name = page.locator('.save-name-input input');
  const question = page.getByRole('dialog', { name: 'This client is too old' });
  const dialog = page.getByRole('dialog', { name: 'New Variable' });
  const name = dialog.getByRole('textbox');

  await page.getByRole('treeitem', { name: 'Variable' }).click();
  await button(page, 'Variable').click();
  for (const key of ['Escape', 'Enter']) {
    await page.route('**/newer.tpx4', (route) => route.fulfill({ json: { ...newer, project_name: key } }), {
      times: 1,
    });
    await name.fill('');
    await page.keyboard.type('score');
    await page.evaluate(() => __TAVLON_TEST__.load_tpx_by_url('/newer.tpx4'));
    await question.waitFor();
    await page.keyboard.type('s');
    await page.keyboard.press(key);
    await page.keyboard.press('Enter');
    await question.waitFor({ state: 'detached' });
    // Otherwise it would open later, and take the new variable away.
    await expect.poll(() => project_name.inputValue()).toBe(key);
    expect(await name.inputValue()).toBe('score');
    await name.and(page.locator(':focus')).waitFor();
    await page.keyboard.type('s');
    expect(await name.inputValue()).toBe('scores');
  }
  await page.keyboard.press('Backspace');
  // A refused name keeps the cursor; a good one is left by the first Enter, and taken by the second.
  for (const key of ['#', 'Enter', 'Backspace', 'Enter']) await page.keyboard.press(key);
  expect(await dialog.count()).toBe(1);
  await page.keyboard.press('Enter');
  await dialog.waitFor({ state: 'detached' });
  const { variables } = await save_to_local(page);
  expect(Object.values(variables).map(({ name }) => name)).toEqual(['score']);
});

test('Enter makes the variable when its theme has been chosen last', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await page.getByRole('treeitem', { name: 'Variable' }).click();
  await button(page, 'Variable').click();
  await page.keyboard.type('lives');
  await page.getByRole('radiogroup', { name: 'Theme' }).getByRole('radio').nth(2).click();
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(Object.values((await save_to_local(page)).variables)).toMatchObject([{ name: 'lives' }]);
  expect(problems).toEqual([]);
});

test('a double click on an answer leaves alone what lies below the dialog', async () => {
  await using opened = await open_editor({ viewport: { width: 1366, height: 768 } });
  const { page } = opened;
  await page.getByRole('treeitem', { name: 'Variable' }).click();
  await button(page, 'Variable').click();
  const below = page.getByRole('treeitem', { name: 'Function' });
  const { x, y, width, height } = (await below.boundingBox()) as DOMRect;
  // Once it takes presses, at its Cancel button.
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).hover();
  await double_click_at(page, x + width / 2, y + height / 2);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(await below.getAttribute('aria-selected')).toBe('false');
  await below.click();
  expect(await below.getAttribute('aria-selected')).toBe('true');
});

test('a drag across the images of a window does not paint them blue', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await choose_in_menu(page, 'File', 'New Project');
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('heading', { name: 'Newest' }).hover({ position: { x: 1, y: 10 } });
  await page.mouse.down();
  await dialog.locator('.sample-card', { hasText: 'Jelly Jump' }).hover();
  await page.mouse.up();
  expect(await page.evaluate(() => String(getSelection()))).toBe('');
});
