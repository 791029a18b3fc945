import { expect, test } from 'vitest';
import { at_rest, double_click } from '../support/browser.ts';
import { button, choose_in_menu, open_editor } from '../support/editor.ts';
import { page_point } from '../support/program.ts';

/** What a small laptop shows when the browser is zoomed to 150 %. */
const open_small = (height = 512) => open_editor({ viewport: { width: 911, height } });

test('a menu opens where the window has room for it, and leaves its button free', async () => {
  await using opened = await open_small();
  const { page } = opened;
  await page.locator('.blocklyTreeRow[name="sound"]').click();
  // The second click of a double click falls on no entry, which would close the menu.
  await double_click(button(page, 'Sound'));
  await at_rest(page);
  const { x = 0, width = 911 } = (await page.getByRole('menuitem', { name: 'Record' }).boundingBox()) ?? {};
  expect(x + width).toBeLessThan(911);
  await page.getByRole('menuitem', { name: 'Record' }).click();
  await page.getByRole('dialog').waitFor();
});

test('a tablet held upright has room for scripts, and turned back its stage is as large as before', async () => {
  await using opened = await open_editor({ viewport: { width: 1024, height: 768 } });
  const { page } = opened;
  const width_of = async (selector: string) => (await page.locator(selector).boundingBox())?.width;
  const before = await width_of('#content_stage');
  await page.setViewportSize({ width: 768, height: 1024 });
  await expect.poll(() => width_of('#content_blockly')).toBeGreaterThan(280);
  await page.setViewportSize({ width: 1024, height: 768 });
  await expect.poll(() => width_of('#content_stage')).toBe(before);
});

test('the menu of an actor at the lower end of the stage leaves its button free', async () => {
  await using opened = await open_small();
  const { page } = opened;
  const y_field = page.getByRole('textbox', { name: 'y', exact: true });
  await y_field.fill('-400');
  await y_field.press('Enter');
  const actor = await page_point(page, { x: -134, y: -400 });
  // The actor and its frame take presses where they were drawn last.
  await at_rest(page);
  await page.mouse.click(actor.x, actor.y);
  await at_rest(page);
  const press = { x: actor.x + 27, y: actor.y - 28 };
  await page.mouse.click(press.x, press.y);
  const menu = await page.getByRole('menu').filter({ hasText: 'Copy the actor' }).boundingBox();
  expect((menu?.y ?? 0) + (menu?.height ?? 999)).toBeLessThan(press.y);
});

test('the open toolbox covers the tools that would lie over its blocks', async () => {
  await using opened = await open_small();
  const { page } = opened;
  const { x = 0, y = 0, width = 0 } = (await button(page, 'zoom in').boundingBox()) ?? {};
  const press = async () => {
    // The flyout slides in and out.
    await at_rest(page);
    await page.mouse.click(x + width / 2, y + width / 2);
  };
  await page.locator('.blocklyTreeRow[name="sound"]').click();
  await button(page, 'Sound').waitFor();
  await press();
  await page.keyboard.press('Escape');
  await button(page, 'Sound').waitFor({ state: 'hidden' });
  await press();
  // The second press alone.
  await expect.poll(() => page.getByRole('toolbar').getByText('%').innerText()).toBe('125%');
});

test('a notice holds a long name, and covers no block of the open toolbox, nor the place of the sprite', async () => {
  await using opened = await open_small();
  const { page } = opened;
  await page.locator('.blocklyTreeRow[name="sound"]').click();
  await button(page, 'Sound').click();
  const { x = 0 } = (await page.locator('.blocklyFlyout').boundingBox()) ?? {};
  // It goes by itself, so the page looks at it.
  const notice_is_beside = page.waitForFunction((left) => {
    const notice = document.querySelector('.snackbar');
    const box = notice?.getBoundingClientRect();
    const fields = document.querySelector('.number-properties')?.getBoundingClientRect();
    const text = notice?.querySelector('p');
    const holds_name = text && text.scrollWidth <= text.clientWidth;
    return holds_name && box && fields && box.right < left && box.bottom < fields.top;
  }, x);
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('menuitem', { name: 'Import' }).click();
  await (await chooser).setFiles({
    name: `${'a'.repeat(99)}.mp3`,
    mimeType: 'audio/mpeg',
    buffer: Buffer.from('text'),
  });
  await notice_is_beside;
});

test('the code view has room, steps back behind the toolbox, and goes by its cross, by Escape and by its entry', async () => {
  await using opened = await open_small();
  const { page } = opened;
  const panel = page.locator('.code-panel');
  const choose = async () => {
    await button(page, 'Help').click();
    await page.getByRole('menuitem', { name: 'Tool' }).hover();
    await page.getByRole('menuitem', { name: 'Code Convert' }).click();
  };
  const close_by_cross = async () => {
    await page.locator('.blocklyTreeRow[name="sound"]').click();
    await button(page, 'Sound').click({ trial: true });
    await page.keyboard.press('Escape');
    await panel.getByRole('button', { name: 'Close' }).click();
  };
  for (const close of [() => page.keyboard.press('Escape'), choose, close_by_cross]) {
    await choose();
    await button(page, 'Enable').click();
    await expect.poll(() => panel.evaluate((element) => element === document.activeElement)).toBe(true);
    await close();
    await panel.waitFor({ state: 'detached' });
  }
  expect(opened.problems).toEqual([]);
});

test('the painter fits into the window', async () => {
  await using opened = await open_small();
  const { page } = opened;
  await page.locator('.add-sprites-button').click();
  await page.getByText('Painter', { exact: true }).click();
  const box_of = async (name: string) =>
    (await button(page, name).boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  await expect.poll(async () => (await box_of('Confirm')).y).toBeLessThan(512 - 36);
  await at_rest(page);
  const close = await box_of('Close');
  await page.mouse.click(close.x + close.width / 2, close.y + close.height / 2);
  await button(page, 'Close').waitFor({ state: 'detached' });
});

test('a dialog that is higher than the window can be scrolled', async () => {
  await using opened = await open_small(360);
  const { page } = opened;
  await choose_in_menu(page, 'Settings', 'Device Detect');
  await button(page, 'Retry').click({ trial: true });
  await button(page, 'Close').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
});
