import { expect, test } from 'vitest';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { at_rest } from '../../support/browser.ts';
import { button, open_editor } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';

test('the lab adds categories, and its preview leaves the workspace as it was', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const card = (name: string) => page.getByRole('checkbox', { name });
  const scripts = page.locator('#workspace .blocklyBlock');
  const block_count = await scripts.count();

  await button(page, 'Blocks Lab').click();
  await card('Physics').click();
  const preview_of = async (name: string) => {
    // The dialog may have moved its cards under the mouse since the click.
    await card(name).hover();
    return page.locator('.block_image .blocklySvg').textContent();
  };
  await expect.poll(() => preview_of('Physics')).toContain('gravitational');
  await card('Advanced Tool').click();
  await button(page, 'Confirm (2)').click();
  const rows = page.getByRole('treeitem');
  await expect.poll(async () => (await rows.allTextContents()).slice(-2)).toEqual(['Physics', 'Tool']);
  expect(await scripts.count()).toBe(block_count);
  await rows.getByText('Physics').click();
  await expect.poll(() => page.locator('.blocklyFlyout').textContent()).toContain('Set flexibility');

  await button(page, 'Blocks Lab').click();
  await expect
    .poll(async () => (await page.getByRole('checkbox').allTextContents()).slice(-2))
    .toEqual([expect.stringMatching(/^Physics.*Added$/), expect.stringMatching(/^Advanced Tool.*Added$/)]);
  expect(problems).toEqual([]);
});

test('a deleted category comes back with its block, when that is undone', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  const category = page.getByRole('treeitem', { name: 'Physics' });
  const placed = page.locator('.blocklySvg .blocklyWorkspace').getByText('set gravitational');
  await button(page, 'Blocks Lab').click();
  await page.getByRole('checkbox', { name: 'Physics' }).click();
  await button(page, 'Confirm (1)').click();
  await category.click();
  // The flyout slides in.
  await at_rest(page);
  await page
    .locator('.blocklyFlyout .blocklyBlock')
    .first()
    .hover({ force: true, position: { x: 8, y: 8 } });
  await page.mouse.down();
  await page.mouse.move(1100, 650, { steps: 4 });
  await page.mouse.up();
  await placed.waitFor();
  await page.keyboard.press('Delete');
  await placed.waitFor({ state: 'detached' });
  await category.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete Category' }).click();
  await category.waitFor({ state: 'detached' });

  await page.keyboard.press('Control+Z');
  await placed.waitFor();
  await category.waitFor();
  expect(problems).toEqual([]);
});

test('a project with the older physics blocks loads the engine, and its actor lands on the floor', async () => {
  const script = [
    block('start_on_click'),
    block('self_enable_physics'),
    block('self_set_boundary', { physics_bound_type: 'bottom_bound' }),
    block('set_gravity', { value: 30, dir: -90 }),
    block('wait_until', { condition: block('bump', { sprite1: '__self', sprite2: '__edge_bottom' }) }),
    note_out(block('get_3', { sprite: '__self', attribute: '1' })),
  ];
  await using opened = await open_project(program_project({ Scene: { Crate: [script] } }));
  const { page, problems } = opened;
  await press_start(page);
  await expect.poll(async () => Math.round(Number((await read_out(page))[0]))).toBe(-420);
  expect(problems).toEqual([]);
});

test('a soft actor is drawn where its particles are', async () => {
  const touches_blue = block('bump_into_color', { sprite: '__self', color: '#0000ff' });
  const jelly = [
    block('start_on_click'),
    block('physics2_set_boundary', { physics_bound_type: 'bottom_bound' }),
    block('physics2_set_gravity', { value: 30, dir: -90 }),
    block('physics2_set_texture', { texture_type: 'soft' }),
  ];
  const watcher = [
    block('start_on_click'),
    block('self_move_to', { x: 0, y: -420 }),
    block('wait_until', { condition: touches_blue }),
    note_out(1),
  ];
  await using opened = await open_project(program_project({ Scene: { Jelly: [jelly], Watcher: [watcher] } }));
  const { page, problems } = opened;
  await press_start(page);
  await expect.poll(async () => (await read_out(page))[0]).toBe('1');
  expect(problems).toEqual([]);
});
