import { expect, test } from 'vitest';
import type { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { at_rest, open_page } from '../support/browser.ts';
import { button, choose_in_menu, open_editor } from '../support/editor.ts';

declare global {
  interface Window {
    project_doc_ops: typeof project_doc_ops;
  }
}

const PAGE = 'dev/blocks/?language=en';

test('the toolbox fits who it is for: an actor with its place, a background with what it cannot do', async () => {
  await using opened = await open_page(PAGE);
  const { page, problems } = opened;
  const rows = page.getByRole('treeitem');
  const first_flyout_block = page.locator('.blocklyFlyout .blocklyBlock').first();

  await rows.getByText('Motion').click();
  await expect.poll(() => page.locator('.blocklyFlyout').textContent()).toContain('go to XY-134-188');
  // The open flyout follows an actor that is moved on the stage.
  await page.evaluate(() => {
    const actor = (document.querySelector('#entity') as HTMLSelectElement).value;
    window.project_doc_ops.actor.set_actor_props(actor, { x: 12.5, y: -3.4 });
  });
  await expect.poll(() => page.locator('.blocklyFlyout').textContent()).toContain('go to XY13-3');
  await expect.poll(() => rows.and(page.locator('[disabled]')).count()).toBe(0);

  await page.locator('#entity').selectOption('second');
  await rows.getByText('Events').click();
  await expect.poll(() => first_flyout_block.textContent()).toBe('when scene is started');
  await expect.poll(() => rows.and(page.locator('[disabled]')).allTextContents()).toEqual(['Pen']);
  await rows.getByText('Pen').click();
  await expect.poll(() => page.locator('.blocklyFlyout').textContent()).toContain('disabled');
  expect(problems).toEqual([]);
});

test('extensions switched on in the project come below the basic categories', async () => {
  await using opened = await open_page(PAGE);
  const { page, problems } = opened;
  await page.locator('#extension').selectOption(['video', 'advanced']);
  await expect.poll(() => page.getByRole('treeitem').allTextContents()).toHaveLength(13);
  expect((await page.getByRole('treeitem').allTextContents()).slice(-3)).toEqual(['Function', 'Tool', 'Video']);
  expect(problems).toEqual([]);
});

test('what was typed on the blocks of the toolbox goes with its project', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const step = page.locator('.blocklyFlyout .blocklyBlock', { hasText: 'steps' }).first();
  const open_motion = () => page.getByRole('treeitem', { name: 'Motion' }).click();
  await open_motion();
  // The flyout slides in.
  await at_rest(page);
  await step.locator('.blocklyBlock').click({ force: true });
  await page.keyboard.type('99');
  await page.keyboard.press('Enter');
  await expect.poll(() => step.textContent()).toContain('99');
  await choose_in_menu(page, 'File', 'New Project');
  await button(page, 'New Blank Project').click();
  await page.locator('.blocklySvg .blocklyWorkspace').getByText('steps').waitFor({ state: 'detached' });
  await open_motion();
  await expect.poll(() => step.textContent()).toContain('10');
  expect(problems).toEqual([]);
});

test('a toolbox that stays open keeps its category in another block style, and offers a new function at once', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const set = async (menu: string, entry: string) => {
    await button(page, 'Settings').click();
    await page.getByRole('menuitem', { name: menu }).hover();
    await page.getByText(entry).click();
  };
  await set('Flyout Mode', 'Resident Mode');
  await page.getByRole('treeitem', { name: 'Function' }).click();
  await set('Block Style', 'Classic Splice');
  const blocks = page.locator('.blocklyFlyout .blocklyBlock');
  await blocks.first().waitFor();
  // While the flyout slides in, its blocks begin below the column of categories, which would take the press.
  await at_rest(page);
  const before = await blocks.count();
  // By its upper edge, which is close to the button above.
  const { x = 0, y = 0, height = 0 } = (await page.locator('.code-book button:visible').boundingBox()) ?? {};
  await page.mouse.move(x + 16, y + height + 3);
  await page.mouse.down();
  await page.mouse.move(x + 200, y + 200, { steps: 10 });
  await page.mouse.up();
  await expect.poll(() => blocks.count()).toBeGreaterThan(before);
  expect(problems).toEqual([]);
});

test('Escape closes the menu above an open toolbox, and only the next one the toolbox', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const [menu, flyout] = [page.locator('.context-menu-frame'), page.locator('.blocklyFlyout')];
  await page.getByRole('treeitem', { name: 'Sound' }).click();
  await button(page, 'Sound').click();
  await menu.getByText('Record').waitFor();
  await page.keyboard.press('Escape');
  await menu.waitFor({ state: 'detached' });
  expect(await flyout.isVisible()).toBe(true);
  await page.keyboard.press('Escape');
  await flyout.waitFor({ state: 'hidden' });
  expect(problems).toEqual([]);
});
