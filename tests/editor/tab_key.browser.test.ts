import type { Locator } from 'playwright-core';
import { expect, test } from 'vitest';
import { at_rest } from '../support/browser.ts';
import { button, open_editor, x_field } from '../support/editor.ts';
import { page_point } from '../support/program.ts';

const is_focused = (element: Locator) => element.evaluate((node) => node === document.activeElement);

test('Tab closes a menu, and goes on from the button that has opened it', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await button(page, 'All Around').press('Enter');
  await page.getByRole('menuitemradio', { name: 'Left-Right' }).waitFor();
  await page.keyboard.press('Tab');
  await page.getByRole('menuitemradio', { name: 'Left-Right' }).waitFor({ state: 'detached' });
  await expect.poll(() => is_focused(x_field(page))).toBe(true);
});

test('panels that lie over others go when Tab leaves them, and not on its way to them', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await button(page, 'Scene').press('Enter');
  const scenes = page.locator('.scenes-panel.open');
  for (let presses = 0; presses < 3; presses++) await page.keyboard.press('Tab');
  await expect.poll(() => scenes.evaluate((panel) => panel.contains(document.activeElement))).toBe(true);
  for (let presses = 0; presses < 3; presses++) await page.keyboard.press('Tab');
  await expect.poll(() => is_focused(button(page, 'Stage Proportion: Portrait'))).toBe(true);
  await scenes.waitFor({ state: 'detached' });

  await button(page, 'Style').first().press('Enter');
  const styles = page.locator('.style-panel.open');
  await page.keyboard.press('Tab');
  await styles.waitFor();
  await button(page, 'Background').focus();
  for (let presses = 0; presses < 3; presses++) await page.keyboard.press('Tab');
  await styles.waitFor({ state: 'detached' });
});

test('Escape closes the scenes also after a question whose button is hidden by then', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await button(page, 'Add Scene').press('Enter');
  await button(page, '2 Blank scene').first().waitFor();
  await button(page, 'Scene').press('Enter');
  await button(page, '1 Scene').last().focus();
  const scenes = page.locator('.scenes-panel.open');
  for (let presses = 0; presses < 2; presses++) await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  const question = page.getByRole('dialog');
  await question.waitFor();
  await page.keyboard.press('Escape');
  await question.waitFor({ state: 'detached' });
  await scenes.waitFor();
  await page.keyboard.press('Escape');
  await scenes.waitFor({ state: 'detached' });
});

test('after Tab keys mean what they have come to, no more the actor or the block that was clicked', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const actor = await page_point(page, { x: -134, y: -168 });
  await page.mouse.click(actor.x, actor.y);
  await page.keyboard.press('ArrowRight');
  await expect.poll(() => x_field(page).inputValue()).toBe('-133');
  const separator = page.getByRole('separator', { name: 'Stage' });
  await separator.press('Shift+Tab');
  await page.keyboard.press('Tab');
  await page.keyboard.press('ArrowRight');
  await at_rest(page);
  expect(await x_field(page).inputValue()).toBe('-133');

  const scripts = page.locator('#workspace .blocklySvg');
  await scripts.getByText('wait', { exact: true }).click({ force: true });
  await page.keyboard.press('Tab');
  await page.keyboard.press('Delete');
  await at_rest(page);
  expect(await scripts.getByText('wait', { exact: true }).count()).toBe(1);
});

test('whatever Tab comes to in the editor is in view, and marked', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const hidden: string[] = [];
  const look = () =>
    page.evaluate(() => {
      const focused = document.activeElement;
      if (!focused || focused === document.body) return undefined;
      const { x, y, width, height } = focused.getBoundingClientRect();
      const is_on_top = focused.contains(document.elementFromPoint(x + width / 2, y + height / 2));
      const is_marked = focused.matches('input') || getComputedStyle(focused).outlineStyle !== 'none';
      return { name: focused.outerHTML.slice(0, 80), is_seen: is_on_top && is_marked };
    });
  await page.keyboard.press('Tab');
  for (let stop = await look(); stop; stop = await look()) {
    if (!stop.is_seen) hidden.push(stop.name);
    await page.keyboard.press('Tab');
  }
  expect(hidden).toEqual([]);
});
