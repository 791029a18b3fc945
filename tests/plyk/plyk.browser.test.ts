/*
 * Checks what the engine draws and what its clipboard, menu and history do to whole scripts.
 * Blocks are loaded from XML through the shared page helpers, then changed by input or by calls
 * inside the page. The results are read from the elements on the page or from the workspace's
 * JSON, depending on whether the drawing or the data is in question.
 */
import { expect, test } from 'vitest';
import type { WorkspaceSvg } from '#plyk';
import { at_rest } from '../support/browser.ts';
import { LOOP, MOVE, near, open_workspace, read } from '../support/plyk_page.ts';

/**
 * A global of the opened page, declared for the sake of types and used inside functions that run
 * there.
 */
declare const workspace: WorkspaceSvg;

test('blocks come into the page when they come into view', async () => {
  // Moved down to 9000, the step starts far below the visible part while the loop stays within it.
  await using opened = await open_workspace(LOOP, MOVE.replace('y="300"', 'y="9000"'));
  const { page } = opened;
  const shown = () => page.evaluate(() => document.querySelectorAll('[data-id=move], [data-id=loop]').length);
  await expect.poll(shown).toBe(1);
  // The count of 1 does not tell which block is drawn, so the loop is asked for by its id.
  await expect.poll(() => page.locator('[data-id=loop]').count()).toBe(1);
  await page.evaluate(() => workspace.scroll_to(0, -8000));
  await page.locator('[data-id=move]').getByText('steps').waitFor();
  await expect.poll(shown).toBe(1);
  // What was removed stays away, wherever one looks.
  await page.evaluate(() => workspace.clear());
  // Going back to the start matters, because the loop was drawn there before the workspace was
  // cleared.
  await page.evaluate(() => workspace.scroll_to(0, 0));
  await at_rest(page);
  await expect.poll(shown).toBe(0);
});

test('a folded block follows what changes in it', async () => {
  // The loop is loaded already folded, so its label has to be made from a step that is not open to
  // view.
  const loop = `<block type="repeat_forever" collapsed="true" x="400" y="300"><statement name="DO">${MOVE}</statement></block>`;
  await using opened = await open_workspace(loop);
  // Two changes in a row show that the label keeps following, and is not renewed just once. The
  // text 'move 20 steps' must give way to 'move 30 steps'.
  for (const steps of ['20', '30']) {
    await opened.page.evaluate((text) => workspace.get_block_by_id('ten')?.set_field_value('NUM', text), steps);
    await opened.page.locator('.blocklyBlockCanvas').getByText(`move ${steps} steps`).waitFor();
  }
});

test('an image of all blocks has also those out of view, which then leave the page again', async () => {
  await using opened = await open_workspace(LOOP, MOVE.replace('y="300"', 'y="9000"'));
  const { page } = opened;
  // Loop, step and number make three. The last check of the test then sees that the far step has
  // not stayed in the page.
  const drawn = await page.evaluate(() => workspace.draw_whole().querySelectorAll('[data-id]').length);
  expect(drawn).toBe(3);
  await expect.poll(() => page.locator('[data-id=move]').count()).toBe(0);
});

test('a block says what it does while the pointer rests on it, also on its slots', async () => {
  await using opened = await open_workspace(MOVE);
  const { page } = opened;
  await page.evaluate(() => workspace.get_block_by_id('move')?.set_tooltip(() => 'Goes on.'));
  // The number under the pointer has no tooltip set here; the text belongs to the step that holds
  // it.
  await page.mouse.move(...(await near(page, 'ten', 8, 14)));
  await page.getByRole('tooltip', { name: 'Goes on.' }).waitFor();
  await page.mouse.move(700, 600);
  await expect.poll(() => page.getByRole('tooltip').count()).toBe(0);
});

test('a copy lands at the pointer under new ids, as the editor has changed it', async () => {
  await using opened = await open_workspace(MOVE);
  const { page } = opened;
  await page.evaluate(() => {
    // The hook may alter the XML, but must hand back the position and the flag as well, as it does
    // here unchanged.
    workspace.set_pre_paste((xml_block, mouse_position, is_move_to_default) => {
      const field = xml_block.querySelector('field[name=NUM]');
      if (field) field.textContent = '25';
      return { xml_block, mouse_position, is_move_to_default };
    });
  });
  await page.mouse.click(...(await near(page, 'move', 5, 20)));
  await page.keyboard.press('Control+c');
  await page.mouse.move(700, 500);
  await page.keyboard.press('Control+v');
  const { blocks } = await read(page);
  // The copies are told from their sources by id, so they must have been given new ones.
  const copies = Object.values(blocks).filter(({ id }) => id !== 'move' && id !== 'ten');
  expect(copies.map(({ type, fields }) => [type, fields])).toEqual([
    ['self_go_forward', {}],
    ['math_number', { NUM: '25' }],
  ]);
  // The tolerance is 10^0.5 / 2, about 1.6 pixels in each direction.
  await expect
    .poll(() => near(page, copies[0]?.id ?? '', 0, 0))
    .toEqual([expect.closeTo(700, -0.5), expect.closeTo(500, -0.5)]);
});

test('a script of thousands of steps is copied whole, and one undo takes the copy away', async () => {
  // One block and 5999 followers form a chain of 6000, long enough to show up code that recurses
  // once for each step.
  const steps = '<block type="self_go_forward"/>'.repeat(5999);
  await using opened = await open_workspace(`<block type="self_go_forward" id="first"><next>${steps}</next></block>`);
  const { page, problems } = opened;
  const counts = await page.evaluate(() => {
    const count_stacks = () => workspace.get_top_blocks().map((top) => top.get_descendants().length);
    workspace.clipboard.copy([workspace.get_block_by_id('first') as never]);
    workspace.clipboard.paste([600, 200]);
    const pasted = count_stacks();
    // A single undo has to remove all 6000 pasted blocks, since the paste counts as one action.
    workspace.undo();
    return [pasted, count_stacks()];
  });
  expect(counts).toEqual([[6000, 6000], [6000]]);
  expect(problems).toEqual([]);
});

test('a step deleted from its menu leaves the steps around it joined', async () => {
  const steps = ['one', 'two', 'three'].map((id) => `<block type="pen_up" id="${id}">`);
  await using opened = await open_workspace(`${steps.join('<next>')}${'</block></next>'.repeat(2)}</block>`);
  const { page } = opened;
  await page.mouse.click(...(await near(page, 'two', 5, 20)), { button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  // The outer steps are joined directly, and the deleted one has left no record behind.
  await expect
    .poll(async () => (await read(page)).connections)
    .toEqual({ one: { three: { type: 'next' } }, three: {} });
});
