import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Plyk as PlykRoot, WorkspaceSvg } from '#plyk';
import { at_rest, open_page } from '../support/browser.ts';

declare const Plyk: typeof PlykRoot;
declare const workspace: WorkspaceSvg;

/** Opens the engine's page with an empty workspace. The flyout opens at once, so that places are right from the start. */
async function open_workspace() {
  const opened = await open_page('packages/plyk/dev/', { reducedMotion: 'reduce' });
  await opened.page.evaluate(() => {
    workspace.clear();
    workspace.clear_undo();
  });
  await at_rest(opened.page);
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
    await expect.poll(() => flyout(page).isVisible()).toBe(true);
    await page.mouse.move(600, y, { steps: 3 });
    await flyout(page).waitFor({ state: 'hidden' });
    await page.mouse.up();
  }
  const { blocks } = await read(page);
  expect(Object.values(blocks).map(({ type }) => type)).toEqual(['wait', 'math_number', 'wait', 'math_number']);
  await page.keyboard.press('Control+z');
  expect(Object.keys((await read(page)).blocks)).toEqual(Object.keys(blocks).slice(0, 2));
  expect(problems).toEqual([]);
});

test('a block can be taken though the flyout is filled anew after the press', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await open_category(page, 'Steps');
  await page.mouse.move(...(await grip(page, 'wait')));
  await page.mouse.down();
  await page.evaluate(() => {
    workspace.get_toolbox()?.flyout.forget_blocks();
    // The first time the pressed block goes, the second time its successor.
    for (const _ of [1, 2]) workspace.refresh_toolbox_selection();
  });
  await page.mouse.move(600, 300, { steps: 3 });
  await page.mouse.up();
  expect(Object.values((await read(page)).blocks)).toMatchObject([{ type: 'wait' }, { type: 'math_number' }]);
  expect(problems).toEqual([]);
});

test('a block let go over the flyout is not taken; right beside it, it is', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await open_category(page, 'Steps');
  await page.mouse.move(...(await grip(page, 'wait')));
  await page.mouse.down();
  await page.mouse.move(300, 500, { steps: 3 });
  await page.mouse.up();
  await expect.poll(async () => (await read(page)).blocks).toEqual({});
  await expect.poll(() => page.evaluate(() => workspace.get_undo_stack().length)).toBe(0);

  const { x = 0, width = 0 } = (await flyout(page).boundingBox()) ?? {};
  await page.mouse.move(...(await grip(page, 'wait')));
  await page.mouse.down();
  await page.mouse.move(x + width + 8, 500, { steps: 3 });
  await page.mouse.up();
  expect(Object.values((await read(page)).blocks)).toMatchObject([{ type: 'wait' }, { type: 'math_number' }]);
});

test('where the flyout covers the whole workspace, it makes way for the block at once, docked or not', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.evaluate(() => {
    const { flyout } = workspace.get_toolbox() ?? {};
    if (flyout) flyout.is_auto_close = false;
  });
  await open_category(page, 'Steps');
  await page.setViewportSize({ width: 760, height: 800 });
  await flyout(page).waitFor({ state: 'hidden' });
  await open_category(page, 'Steps');
  await page.mouse.move(...(await grip(page, 'wait')));
  await page.mouse.down();
  await page.mouse.move(250, 300, { steps: 3 });
  await page.mouse.up();
  expect(Object.values((await read(page)).blocks)).toMatchObject([{ type: 'wait' }, { type: 'math_number' }]);
  await page.setViewportSize({ width: 1280, height: 800 });
  await open_category(page, 'Steps');
  await page.mouse.click(900, 600);
  expect(await flyout(page).isVisible()).toBe(true);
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
  await expect.poll(async () => (await read(page)).blocks).toEqual({});
  await expect.poll(() => grip(page, 'wait')).toEqual([x, y - 200]);
  await slide([x, y - 200], [700, y - 150]);
  expect(Object.values((await read(page)).blocks)).toMatchObject([{ type: 'wait' }, { type: 'math_number' }]);
});

test('a panel in the flyout goes on while the category is laid out again; buttons say what they belong to', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.evaluate(() => {
    const panel = document.createElement('div');
    panel.innerHTML = '<input aria-label="search">';
    panel.style.height = '50px';
    workspace.register_flyout_panel('panel', panel);
    workspace.register_button_callback('remove', ({ relation }) => {
      panel.style.height = '150px';
      panel.dataset.removed = relation ?? '';
    });
    workspace.update_toolbox(`<xml><category name="mine" text="Mine"><label type="panel"/>
      <label text="Cat" inline="true"/><button text="Remove" callbackkey="remove" relation="cat" align="right"/>
      <block type="pen_up"/></category></xml>`);
  });
  await open_category(page, 'Mine');
  const [x, y] = await grip(page, 'pen up');
  await page.getByLabel('search').click();
  await page.keyboard.type('ju');
  await page.getByRole('button', { name: 'Remove' }).dispatchEvent('click');
  await expect.poll(() => grip(page, 'pen up')).toEqual([x, y + 100]);
  await page.keyboard.type('mp');
  await expect.poll(() => page.getByLabel('search').inputValue()).toBe('jump');
  await expect.poll(() => page.locator('[data-removed=cat]').count()).toBe(1);
});

test('listeners hear of a category before it opens, may change its blocks, and the same ones come back next time', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const told = await page.evaluate(() => {
    const heard: unknown[] = [];
    const toolbox = workspace.get_toolbox();
    if (!toolbox) return [];
    const shown = () => toolbox.flyout.workspace.get_shown_stacks().map((block) => `${block.type} ${block.id}`);
    const open = (name: string) =>
      toolbox.set_selected_item(toolbox.items.find((item) => item.get_name() === name) ?? null);
    workspace.add_event_listener('ui', (event) => {
      heard.push([event.type, toolbox.get_selected()?.get_name()]);
      if (event.type === 'category_will_change') toolbox.items[0]?.blocks[0]?.setAttribute('id', 'changed');
    });
    workspace.register_toolbox_category_callback('made', () => [
      Plyk.xml.text_to_dom('<block type="wait" uncache="true"/>'),
    ]);
    workspace.update_toolbox(
      '<xml><category name="a"><block type="pen_up"/></category><category name="b" custom="made"/></xml>',
    );
    open('a');
    const first = shown();
    open('b');
    const made = shown();
    open('a');
    const again = shown();
    open('b');
    toolbox.clear_selection();
    return [heard, first, again.join() === first.join(), made.join() === shown().join()];
  });
  expect(told).toEqual([
    [
      ['category_will_change', undefined],
      ['category', 'a'],
      ['flyout_show', 'a'],
      ['category_will_change', 'a'],
      ['category', 'b'],
      ['category_will_change', 'b'],
      ['category', 'a'],
      ['category_will_change', 'a'],
      ['category', 'b'],
      ['category_will_change', 'b'],
      ['category', undefined],
      ['flyout_show', undefined],
    ],
    ['pen_up changed'],
    true,
    false,
  ]);
  expect(problems).toEqual([]);
});

test('a block wider than the flyout lies over its edge while the pointer rests on it', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.evaluate(() =>
    workspace.update_toolbox(
      '<xml><category name="mine" text="Mine"><block type="change_variable"/><block type="pen_up"/></category></xml>',
    ),
  );
  await open_category(page, 'Mine');
  const [x, y] = await grip(page, 'change');
  const is_over_edge = () =>
    page.evaluate((top) => {
      const edge = workspace.get_toolbox()?.flyout.svg_root.getBoundingClientRect().right ?? 0;
      return document.elementFromPoint(edge + 8, top)?.closest('.blocklyFlyout') !== null;
    }, y);
  await page.mouse.move(x, y);
  await expect.poll(is_over_edge).toBe(true);
  // It stays so while the flyout takes another size.
  await page.setViewportSize({ width: 1280, height: 700 });
  await expect.poll(() => page.evaluate(() => workspace.get_toolbox()?.flyout.height)).toBeLessThan(750);
  expect(await is_over_edge()).toBe(true);
  await page.mouse.move(...(await grip(page, 'pen up')));
  await expect.poll(is_over_edge).toBe(false);
  // Nor is it cut while one of its fields is open.
  await page.mouse.click(x + 80, y);
  await page.getByRole('menu').waitFor();
  await page.mouse.move(900, 600);
  expect(await is_over_edge()).toBe(true);
  await page.keyboard.press('Escape');
  await expect.poll(is_over_edge).toBe(false);
});

test('the end of a block that is wider than the workspace comes to the pointer, and goes back', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await page.setViewportSize({ width: 1100, height: 800 });
  await page.evaluate((words) => {
    const text = `<value name="text"><shadow type="text"><field name="TEXT">${words}</field></shadow></value>`;
    workspace.update_toolbox(
      `<xml><category name="mine" text="Mine"><block type="self_dialog">${text}</block></category></xml>`,
    );
  }, 'hello '.repeat(15));
  await open_category(page, 'Mine');
  const hidden_end = () =>
    page.evaluate(() => {
      const [block] = workspace.get_toolbox()?.flyout.workspace.get_shown_stacks() ?? [];
      const end = workspace.injection_div.getBoundingClientRect().right;
      return Math.max(0, Math.round((block?.svg_group.getBoundingClientRect().right ?? 0) - end));
    });
  const [x, y] = await grip(page, 'say');
  await page.mouse.move(x, y);
  const at_first = await hidden_end();
  expect(at_first).toBeGreaterThan(20);
  await page.mouse.move(740, y, { steps: 10 });
  await expect.poll(hidden_end).toBe(0);
  await page.mouse.move(700, 700);
  await expect.poll(hidden_end).toBe(at_first);
});

test('the arrow keys go from category to category, also in a new toolbox; Enter opens one, Escape closes it', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const show = () =>
    page.evaluate(() =>
      workspace.update_toolbox(`<xml>
        <category name="a" text="Steps"><block type="pen_up"/></category>
        <category name="b" text="Sounds" element_classname="quiet" element_classname_selected="loud"/>
        <category name="c" text="Words"/></xml>`),
    );
  const sounds = page.getByRole('treeitem', { name: 'Sounds' });
  await show();
  await page.getByRole('treeitem', { name: 'Words' }).focus();
  await page.keyboard.press('ArrowUp');
  await show();
  expect(await sounds.evaluate((row) => [document.activeElement === row, row.classList.contains('quiet')])).toEqual([
    true,
    true,
  ]);
  await page.keyboard.press('Enter');
  await expect.poll(() => sounds.getAttribute('class')).toBe('blocklyTreeRow blocklyTreeSelected loud');
  await page.keyboard.press('Home');
  await page.keyboard.press(' ');
  await flyout(page).getByText('pen up').waitFor();
  await page.keyboard.press('Escape');
  await flyout(page).getByText('pen up').waitFor({ state: 'hidden' });
});

test('a flyout opens at once when it is told to, and does not move when that is taken back', async () => {
  await using opened = await open_page('packages/plyk/dev/');
  const moving = await opened.page.evaluate(() => {
    const toolbox = workspace.get_toolbox();
    if (!toolbox) return undefined;
    const { element, svg_root } = toolbox.flyout;
    const open = () => toolbox.set_selected_item(toolbox.items[0] ?? null);
    const is_moving = () => element.getAnimations().length > 0;
    svg_root.setAttribute('disable-animation', 'true');
    open();
    const then = is_moving();
    svg_root.removeAttribute('disable-animation');
    const later = is_moving();
    toolbox.clear_selection();
    open();
    return [then, later, is_moving()];
  });
  expect(moving).toEqual([false, false, true]);
});

test('blocks scrolled to their end stay there when the window grows', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const blocks = '<block type="wait"/><sep/>'.repeat(20);
  await page.evaluate(
    (xml) => workspace.update_toolbox(xml),
    `<xml><category name="a" text="Mine">${blocks}</category></xml>`,
  );
  await open_category(page, 'Mine');
  await page.mouse.move(...(await grip(page, 'wait')));
  await page.mouse.wheel(0, 5000);
  const room_below = () =>
    page.evaluate(() => {
      const { bottom = 0 } = workspace.get_toolbox()?.flyout.svg_root.getBoundingClientRect() ?? {};
      const blocks = [...document.querySelectorAll('.blocklyFlyout .blocklyPath')];
      return Math.round(bottom - Math.max(...blocks.map((block) => block.getBoundingClientRect().bottom)));
    });
  await expect.poll(room_below).toBe(12);
  await page.setViewportSize({ width: 1280, height: 900 });
  await expect.poll(() => page.evaluate(() => workspace.get_toolbox()?.flyout.height)).toBeGreaterThan(850);
  await expect.poll(room_below).toBe(12);
});

test('blocks in the open flyout, too, are measured anew when a font arrives', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await open_category(page, 'Steps');
  const get_width = async () => {
    const box = await flyout(page).locator('.blocklyBlock', { hasText: 'wait' }).first().boundingBox();
    return box?.width ?? 0;
  };
  const before = await get_width();
  await page.evaluate(() => {
    const { prototype } = CanvasRenderingContext2D;
    const { measureText } = prototype;
    prototype.measureText = function (text) {
      return { width: measureText.call(this, text).width + 40 } as TextMetrics;
    };
    Plyk.utils.svg_resize(workspace);
  });
  await expect.poll(get_width).toBeGreaterThan(before + 40);
});
