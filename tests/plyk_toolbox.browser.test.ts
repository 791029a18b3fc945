import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Plyk as PlykRoot, WorkspaceSvg } from '#plyk';
import { open_page } from './browser.ts';

declare const Plyk: typeof PlykRoot;
declare const workspace: WorkspaceSvg;

/** Opens the engine's page with an empty workspace. */
async function open_workspace() {
  const opened = await open_page('packages/plyk/dev/');
  await opened.page.evaluate(() => {
    workspace.clear();
    workspace.clear_undo();
  });
  return opened;
}

const read = (page: Page) => page.evaluate(() => Plyk.json.workspace_to_json(workspace));
const open_category = (page: Page, name: string) => page.getByRole('treeitem', { name }).click();
const flyout = (page: Page) => page.locator('.blocklyFlyout');

/** A point on the left edge of a flyout's block. */
async function grip(page: Page, text: string): Promise<[number, number]> {
  const box = await flyout(page).locator('.blocklyBlock', { hasText: text }).first().boundingBox();
  return [Math.round(box?.x ?? 0) + 6, Math.round(box?.y ?? 0) + 20];
}

test('a block dragged out of the flyout is a new one; the flyout closes behind it, and one undo takes it back', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  for (const y of [200, 400]) {
    await open_category(page, 'Steps');
    await page.mouse.move(...(await grip(page, 'wait')));
    await page.mouse.down();
    await page.mouse.move(250, 300, { steps: 3 });
    expect(await flyout(page).isVisible()).toBe(true);
    await page.mouse.move(600, y, { steps: 3 });
    expect(await flyout(page).isVisible()).toBe(false);
    await page.mouse.up();
  }
  const { blocks } = await read(page);
  expect(Object.values(blocks).map(({ type }) => type)).toEqual(['wait', 'math_number', 'wait', 'math_number']);
  await page.keyboard.press('Control+z');
  expect(Object.keys((await read(page)).blocks)).toEqual(Object.keys(blocks).slice(0, 2));
  expect(problems).toEqual([]);
});

test('a block let go over the flyout is not taken', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await open_category(page, 'Steps');
  await page.mouse.move(...(await grip(page, 'wait')));
  await page.mouse.down();
  await page.mouse.move(300, 500, { steps: 3 });
  await page.mouse.up();
  expect((await read(page)).blocks).toEqual({});
  expect(await page.evaluate(() => workspace.get_undo_stack().length)).toBe(0);
});

test('a finger takes a block sideways, and scrolls the flyout up and down', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const touch = await page.context().newCDPSession(page);
  const slide = async ([x, y]: [number, number], [to_x, to_y]: [number, number]) => {
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: { x: number; y: number }[]) =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints: points });
    await send('touchStart', { x, y });
    await send('touchMove', { x: x + (to_x - x) / 10, y: y + (to_y - y) / 10 });
    await send('touchMove', { x: to_x, y: to_y });
    await send('touchEnd');
  };
  await open_category(page, 'Steps');
  const [x, y] = await grip(page, 'wait');
  await slide([x, y], [x, y - 200]);
  expect((await read(page)).blocks).toEqual({});
  expect(await grip(page, 'wait')).toEqual([x, y - 200]);
  await slide([x, y - 200], [700, y - 150]);
  expect(Object.values((await read(page)).blocks)).toMatchObject([{ type: 'wait' }, { type: 'math_number' }]);
});
