import { expect, test } from 'vitest';
import { at_rest } from '../support/browser.ts';
import { button, open_editor } from '../support/editor.ts';

test('a finger that taps the corner of a card chooses the card; only then can it remove what it shows', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  const card = page.locator('.entity').last();
  const { x, y, width } = (await card.boundingBox()) ?? { x: 0, y: 0, width: 0 };
  const tap_corner = () => page.touchscreen.tap(x + width - 12, y + 12);
  await tap_corner();
  await page.locator('.entity.of-scene.entity-selected').waitFor();
  const remove = card.getByRole('button', { name: 'Delete', exact: true });
  await remove.waitFor();
  // A tap elsewhere, or the next one would count as the second of a double tap.
  await page.touchscreen.tap(700, 20);
  await tap_corner();
  await page.getByRole('dialog', { name: 'Delete the background?' }).getByRole('button', { name: 'Delete' }).tap();
  await remove.waitFor({ state: 'detached' });
  expect(opened.problems).toEqual([]);
});

test('a tap opens the file menu again after something was chosen in it, and a tap elsewhere closes it', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  const entry = page.getByText('New Project', { exact: true });
  for (const _ of [1, 2]) {
    await button(page, 'File').tap();
    await entry.tap();
    await button(page, 'Close').tap();
    await entry.waitFor({ state: 'hidden' });
  }
  await button(page, 'File').tap();
  await entry.waitFor();
  await page.touchscreen.tap(700, 20);
  await entry.waitFor({ state: 'hidden' });
});

test("a tap on the button of an actor's frame opens its menu, and a tap elsewhere closes it", async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  const stage = await page.locator('#theater-panel canvas').boundingBox();
  if (!stage) throw new Error('The stage does not show.');
  const [x, y] = [stage.x + 0.284 * stage.width, stage.y + 0.709 * stage.height];
  const entry = page.getByText('Modify center point');
  // The frame and its buttons take taps when they have been drawn.
  const open_menu = async () => {
    for (const way of [0, 52]) {
      await page.touchscreen.tap(x + way, y - way);
      await at_rest(page);
    }
    return entry.isVisible();
  };
  await expect.poll(open_menu).toBe(true);
  await page.touchscreen.tap(700, 20);
  await entry.waitFor({ state: 'detached' });
});

test('a tap on a block of the toolbox brings its end, which may lie outside the window', async () => {
  await using opened = await open_editor({ hasTouch: true, viewport: { width: 911, height: 512 } });
  const { page } = opened;
  await page.locator('.blocklyTreeRow[name="sound"]').tap();
  // The flyout slides in.
  await at_rest(page);
  const flyout = page.locator('.blocklyFlyout');
  const { y = 0, height = 0 } = (await flyout.getByText('change', { exact: true }).boundingBox()) ?? {};
  const end_of_block = async () => {
    const { x = 0, width = 0 } = (await flyout.getByText('increasing', { exact: true }).boundingBox()) ?? {};
    return x + width;
  };
  expect(await end_of_block()).toBeGreaterThan(911);
  // On the rim, below the fields.
  await page.touchscreen.tap(889, y + height / 2 + 14);
  await expect.poll(end_of_block).toBeLessThan(911);
});

test('two fingers on the scripts do not zoom the page while the project runs', async () => {
  await using opened = await open_editor({ hasTouch: true });
  const { page } = opened;
  await button(page, 'Start').tap();
  await button(page, 'Stop').waitFor();
  const fingers = await page.context().newCDPSession(page);
  const spread = (type: 'touchStart' | 'touchMove', way: number) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints: [900 - way, 900 + way].map((x) => ({ x, y: 450 })) });
  await spread('touchStart', 50);
  for (const way of [60, 70, 80, 90]) await spread('touchMove', way);
  await fingers.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await at_rest(page);
  expect(await page.evaluate(() => visualViewport?.scale)).toBe(1);
});
