import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { BlockSvg, WorkspaceSvg } from '#plyk';
import { contains, overlap } from '../../packages/plyk/src/drawing/area.ts';
import { at_rest } from '../support/browser.ts';
import { drag, LOOP, lift, MOVE, near, open_workspace, read, SCORE } from '../support/plyk_page.ts';

declare const workspace: WorkspaceSvg;

test('a step dragged into a loop hangs in it; one undo takes it out, one redo puts it back', async () => {
  await using opened = await open_workspace(LOOP, MOVE);
  const { page, problems } = opened;
  const before = await read(page);
  await drag(page, 'move', await near(page, 'loop', 24, 62));
  const after = await read(page);
  expect(after.connections.loop).toEqual({
    move: { type: 'input', input_type: 'statement', input_name: 'DO' },
  });
  for (const redo of ['Control+Shift+z', 'Control+y']) {
    await page.keyboard.press('Control+z');
    await expect.poll(() => read(page)).toEqual(before);
    await page.keyboard.press(redo);
    await expect.poll(() => read(page)).toEqual(after);
  }
  expect(problems).toEqual([]);
});

test.each([
  ['Escape', (page: Page) => page.keyboard.press('Escape')],
  [
    'a drop outside the editor',
    async (page: Page) => {
      await page.mouse.move(1270, 400);
      await page.mouse.up();
    },
  ],
])('%s sends a dragged step back to where it came from', async (_name, end) => {
  await using opened = await open_workspace(LOOP, MOVE);
  const { page } = opened;
  await drag(page, 'move', await near(page, 'loop', 24, 62));
  const before = await read(page);
  await lift(page, 'move');
  await page.mouse.move(600, 500);
  await end(page);
  await expect.poll(() => read(page)).toEqual(before);
  await page.keyboard.press('Control+z');
  await expect.poll(async () => (await read(page)).connections.loop).toEqual({});
});

test.each([
  ['between two steps closes round the lower one', 'rest', [0, 0], { top: { loop: { type: 'next' } } }],
  ['over the head of a script closes round it all', 'top', [-16, -40], {}],
] as const)('an empty loop dropped %s', async (_name, target, [x, y], above) => {
  const script = '<block type="pen_up" id="top" x="400" y="200"><next><block type="pen_up" id="rest"/></next></block>';
  await using opened = await open_workspace(LOOP, script);
  const { page } = opened;
  const before = await read(page);
  await drag(page, 'loop', await near(page, target, x + 5, y + 20));
  const { connections } = await read(page);
  expect(connections).toMatchObject({
    ...above,
    loop: { [target]: { type: 'input', input_type: 'statement', input_name: 'DO' } },
  });
  await page.keyboard.press('Control+z');
  await expect.poll(() => read(page)).toEqual(before);
});

test('a step dropped right over the first one of a script comes before it', async () => {
  await using opened = await open_workspace('<block type="pen_up" id="top" x="400" y="100"/>', MOVE);
  const { page } = opened;
  await lift(page, 'move');
  // From the side, so that no other place has been near on the way.
  await page.mouse.move(...(await near(page, 'top', 200, 20)));
  await page.mouse.move(...(await near(page, 'top', 5, 20)));
  await page.mouse.up();
  expect((await read(page)).connections.move).toHaveProperty('top', { type: 'next' });
});

test('other buttons and fingers do not disturb a drag', async () => {
  await using opened = await open_workspace(LOOP, MOVE);
  const { page } = opened;
  const is_dragging = () => page.evaluate(() => workspace.gesture.is_dragging_block);
  await lift(page, 'move');
  await page.evaluate(() => window.dispatchEvent(new PointerEvent('pointercancel', { pointerId: 7 })));
  await page.mouse.down({ button: 'right' });
  expect(await page.getByRole('menu').count()).toBe(0);
  expect(await is_dragging()).toBe(true);
  await page.mouse.move(...(await near(page, 'loop', 24, 62)));
  // The browser reports this as a mere move: a button is still down.
  await page.mouse.up();
  expect(await is_dragging()).toBe(false);
  expect((await read(page)).connections.loop).toHaveProperty('move');
});

test('a value dropped on a number takes its place and gives it back', async () => {
  await using opened = await open_workspace(MOVE, SCORE);
  const { page } = opened;
  const before = await read(page);
  await drag(page, 'score', await near(page, 'ten', 8, 14));
  const covered = await read(page);
  expect(covered.connections.move).toEqual({ score: { type: 'input', input_type: 'value', input_name: 'steps' } });
  expect(covered.blocks.ten).toBeUndefined();
  await drag(page, 'score', [300, 600]);
  const after = await read(page);
  expect(after.connections.move).toEqual(before.connections.move);
  expect(after.blocks.ten).toEqual(before.blocks.ten);
});

test('a finger drags blocks and scrolls the workspace', async () => {
  await using opened = await open_workspace(LOOP, MOVE);
  const { page } = opened;
  const touch = await page.context().newCDPSession(page);
  const slide = async ([x, y]: [number, number], [to_x, to_y]: [number, number]) => {
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: { x: number; y: number }[]) =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints: points });
    await send('touchStart', { x, y });
    await send('touchMove', { x: x + 15, y: y + 15 });
    await send('touchMove', { x: to_x, y: to_y });
    await send('touchEnd');
  };
  await slide(await near(page, 'move', 5, 20), await near(page, 'loop', 24, 62));
  await expect.poll(async () => (await read(page)).connections.loop).toHaveProperty('move');
  const before = await page.evaluate(() => workspace.scroll_xy);
  await slide([500, 500], [530, 540]);
  await expect.poll(() => page.evaluate(() => workspace.scroll_xy)).toEqual({ x: before.x + 30, y: before.y + 40 });
});

test('a finger that has dropped a block can zoom with one that has rested beside it', async () => {
  await using opened = await open_workspace(MOVE);
  const { page, problems } = opened;
  const touch = await page.context().newCDPSession(page);
  const send = (
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    ...touchPoints: { id: number; x: number; y: number }[]
  ) => touch.send('Input.dispatchTouchEvent', { type, touchPoints });
  const [x, y] = await near(page, 'move', 5, 20);
  const resting = { id: 1, x: 800, y: 600 };
  await send('touchStart', { id: 0, x, y });
  await send('touchMove', { id: 0, x: x + 30, y: y + 30 });
  await send('touchStart', { id: 0, x: x + 30, y: y + 30 }, resting);
  await send('touchEnd', { id: 0, x: x + 30, y: y + 30 });
  await send('touchStart', { id: 0, x: 700, y: 600 }, resting);
  for (const way of [50, 100]) await send('touchMove', { id: 0, x: 700 - way, y: 600 }, resting);
  await expect.poll(() => page.evaluate(() => workspace.get_scale())).toBeGreaterThan(1);
  expect(problems).toEqual([]);
});

const number = (name: string, id: string) =>
  `<value name="${name}"><shadow type="math_number" id="${id}"><field name="NUM">0</field></shadow></value>`;

test('the innermost slot under the pointer takes a value, and what a value displaces stays in sight', async () => {
  const sum = `<block type="math_arithmetic" id="sum">${number('A', 'A')}${number('B', 'B')}</block>`;
  const move = `<block type="self_go_forward" id="move" x="0" y="300"><value name="steps">${sum}</value></block>`;
  await using opened = await open_workspace(move, SCORE);
  const { page } = opened;
  // At the right edge of the view, where there is no room beside the script.
  await page.evaluate(() => {
    const block = workspace.get_block_by_id('move') as BlockSvg;
    block.move_to(workspace.get_view_area().right - block.width - 50, 300);
  });
  const slide_to = async (point: [number, number]) => {
    await lift(page, 'score');
    // In small steps, as a hand does: it passes the outer slot on its way.
    await page.mouse.move(point[0], point[1] - 40);
    await page.mouse.move(...point, { steps: 20 });
    await page.mouse.up();
    await at_rest(page);
  };
  for (const slot of ['A', 'B']) {
    await slide_to(await near(page, slot, 18, 14));
    expect((await read(page)).connections.sum?.score).toMatchObject({ input_name: slot });
    await page.keyboard.press('Control+z');
    await at_rest(page);
  }
  await slide_to(await near(page, 'A', 70, 14));
  expect((await read(page)).connections.move).toHaveProperty('score');
  const overhang = await page.evaluate(() => {
    const block = workspace.get_block_by_id('sum') as BlockSvg;
    return block.get_location()[0] + block.width - workspace.get_view_area().right;
  });
  expect(overhang).toBeLessThan(0);
});

test('values that are pushed out one after another cover nothing and stay in sight', async () => {
  const values = ['random', 'variables_get', 'random', 'variables_get'].map(
    (type, index) => `<block type="${type}" id="value ${index}" x="100" y="${200 + 80 * index}"/>`,
  );
  await using opened = await open_workspace(
    MOVE.replace('y="300"', 'y="60"'),
    SCORE.replace('x="400"', 'x="700"'),
    ...values,
  );
  const { page, problems } = opened;
  for (const index of values.keys()) {
    await drag(page, `value ${index}`, await near(page, index ? `value ${index - 1}` : 'ten', 8, 18));
    await at_rest(page);
    expect((await read(page)).connections.move).toHaveProperty(`value ${index}`);
  }
  const [view, ...areas] = await page.evaluate(() => [
    workspace.get_view_area(),
    ...workspace.canvas.get_stacks().map(({ area }) => area),
  ]);
  expect(areas).toHaveLength(values.length + 1);
  expect(areas.filter((area) => !view || !contains(view, area))).toEqual([]);
  expect(areas.filter((a, index) => areas.slice(index + 1).some((b) => overlap(a, b)))).toEqual([]);
  expect(problems).toEqual([]);
});

test('a value that is pushed out where the scripts fill the view is shown', async () => {
  const steps = `${'<next><block type="pen_up">'.repeat(20)}${'</block></next>'.repeat(20)}`;
  const script = MOVE.replace('x="400" y="300"', 'x="20" y="80"').replace(/<\/block>$/, `${steps}</block>`);
  const values = [20, 120].map((x, index) => `<block type="variables_get" id="value ${index}" x="${x}" y="20"/>`);
  await using opened = await open_workspace(script, ...values);
  const { page, problems } = opened;
  await page.setViewportSize({ width: 680, height: 500 });
  await at_rest(page);
  await drag(page, 'value 0', await near(page, 'ten', 8, 18));
  await at_rest(page);
  await drag(page, 'value 1', await near(page, 'value 0', 8, 18));
  await at_rest(page);
  const [view, area] = await page.evaluate(() => [
    workspace.get_view_area(),
    workspace.canvas.get_stacks().find(({ root }) => root.id === 'value 0')?.area,
  ]);
  expect(view && area && contains(view, area)).toBe(true);
  expect(problems).toEqual([]);
});

test('what a button has taken out of its place is shown, but not when the step is done again', async () => {
  const value = '<value name="ADD2"><block type="random" id="value"/></value>';
  const join = `<block type="text_join" id="join" x="0" y="20"><mutation items="3"/>${value}</block>`;
  await using opened = await open_workspace(join);
  const { page, problems } = opened;
  // Low, and the text ends where the view does: there is no room below it, nor beside it.
  await page.setViewportSize({ width: 1280, height: 100 });
  await at_rest(page);
  await page.evaluate(() => {
    const block = workspace.get_block_by_id('join') as BlockSvg;
    block.move_to(workspace.get_view_area().right - block.width, 20);
  });
  await at_rest(page);
  const find = () =>
    page.evaluate(() => [
      workspace.get_view_area(),
      workspace.canvas.get_stacks().find(({ root }) => root.id === 'value')?.area,
    ]);
  await page.locator('.blocklyMutationButton').first().click();
  const [view, area] = await find();
  expect(view && area && contains(view, area)).toBe(true);
  await page.evaluate(() => {
    workspace.undo();
    workspace.scroll_to(0, 0);
    workspace.undo(true);
  });
  const [later_view, same_area] = await find();
  expect(same_area).toEqual(area);
  expect(later_view && area && contains(later_view, area)).toBe(false);
  expect(problems).toEqual([]);
});

test('what stood in the places of removed parameters covers nothing, and undo puts it back', async () => {
  const number = '<shadow type="math_number"><field name="NUM">0</field></shadow>';
  const parameter = (name: string, index: number) =>
    `<value name="PARAMS${index}"><block type="procedures_2_stable_parameter"><field name="param_name">${name}</field></block></value>`;
  const names = ['far', 'high'];
  const define = `<block type="procedures_2_defnoreturn" id="jump" x="100" y="60"><mutation>${names.map((name) => `<arg name="${name}"/>`).join('')}</mutation>
    <field name="NAME">jump</field>${names.map(parameter).join('')}</block>`;
  const call = `<block type="procedures_2_callnoreturn" id="call" x="100" y="300">
    <mutation name="jump">${names.map((name) => `<procedures_2_parameter_shadow name="${name}" value="0"/>`).join('')}</mutation>
    ${names.map((_, index) => `<value name="ARG${index}">${number}<block type="random" id="value ${index}"/></value>`).join('')}</block>`;
  await using opened = await open_workspace(define, call, '<block type="repeat_forever" x="100" y="200"/>');
  const { page, problems } = opened;
  const before = await read(page);
  const areas = await page.evaluate(() => {
    for (const _name of ['high', 'far'])
      workspace.change(() => (workspace.get_block_by_id('jump') as BlockSvg).removeMutation?.());
    return workspace.canvas.get_stacks().map(({ area }) => area);
  });
  expect(areas).toHaveLength(5);
  expect(areas.filter((a, index) => areas.slice(index + 1).some((b) => overlap(a, b)))).toEqual([]);
  for (const _name of names) await page.evaluate(() => workspace.undo());
  expect(await read(page)).toEqual(before);
  expect(problems).toEqual([]);
});

test('a value held by its middle goes into the slot that its left end covers', async () => {
  const sum = `<block type="math_arithmetic" id="sum" x="400" y="100">${number('A', 'A')}${number('B', 'B')}</block>`;
  await using opened = await open_workspace(sum, '<block type="random" id="long" x="300" y="400"/>');
  const { page } = opened;
  // The pointer comes to lie in the middle of the right slot, and the value's corner on that of the left one.
  const grip = await page.evaluate(() => {
    const [[left = 0] = [], [right = 0] = []] = ['A', 'B'].map((id) => workspace.get_block_by_id(id)?.get_location());
    return right + 20 - left;
  });
  const pointer = await near(page, 'B', 20, 14);
  await page.mouse.move(...(await near(page, 'long', grip, 14)));
  await page.mouse.down();
  await page.mouse.move(...pointer, { steps: 20 });
  await page.mouse.up();
  expect((await read(page)).connections.sum?.long).toMatchObject({ input_name: 'A' });
});
