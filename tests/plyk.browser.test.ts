/*
 * Drives the block engine's development page with real mouse, key and touch input and compares the
 * workspace's JSON before and after. Each test loads its own blocks as XML, finds points on the
 * page from the blocks' ids, acts there, and reads the state back. The ids in the XML are what
 * ties these steps together, so they must stay the same in both. Many checks poll, because the
 * page may settle a little after the input has been sent.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Plyk as PlykRoot, WorkspaceSvg } from '#plyk';
import { at_rest, open_page } from './browser.ts';

/**
 * These two are globals of the opened page. The declarations give them types here, and they can be
 * used just inside functions that run in the page.
 */
declare const Plyk: typeof PlykRoot;
declare const workspace: WorkspaceSvg;

const MOVE =
  '<block type="self_go_forward" id="move" x="400" y="300"><value name="steps">' +
  '<shadow type="math_number" id="ten"><field name="NUM">10</field></shadow></value></block>';
const LOOP = '<block type="repeat_forever" id="loop" x="100" y="60"/>';
const SCORE = '<block type="variables_get" id="score" x="400" y="100"/>';

/** Opens the engine's page with some blocks on an otherwise empty workspace. */
async function open_workspace(...blocks: string[]) {
  const opened = await open_page('packages/plyk/dev/');
  await opened.page.evaluate(
    (text) => {
      // The page may already hold blocks. Clearing comes before loading, and the history is
      // emptied last, so that the first undo in a test meets the test's own action and not the
      // loading.
      workspace.clear();
      Plyk.xml.dom_to_workspace(Plyk.xml.text_to_dom(text), workspace);
      workspace.clear_undo();
    },
    `<xml>${blocks.join('')}</xml>`,
  );
  await at_rest(opened.page);
  return opened;
}

const read = (page: Page) => page.evaluate(() => Plyk.json.workspace_to_json(workspace));

/** A point of the page, seen from a block's corner. */
const near = (page: Page, id: string, x: number, y: number) =>
  page.evaluate(
    ([block_id, dx, dy]) => {
      // The offset is added before the conversion, so dx and dy are in workspace units while the
      // result is in page pixels. An unknown id falls back to the workspace's origin instead of
      // failing.
      const block = workspace.get_block_by_id(block_id);
      const [left, top] = block?.get_location() ?? [0, 0];
      return workspace.to_page([left + dx, top + dy]);
    },
    [id, x, y] as const,
  );

/**
 * Takes hold of a block 5 to the right of and 20 below its corner and moves far enough for a drag
 * to begin. The button stays down: the caller has to end the drag.
 */
async function lift(page: Page, id: string) {
  const [x, y] = await near(page, id, 5, 20);
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 20, y + 20);
}

/**
 * The target is where the pointer ends, not the block's corner. As the block is held at (5, 20),
 * its corner comes to rest that much to the left of and above the target.
 */
async function drag(page: Page, id: string, [x, y]: [number, number]) {
  await lift(page, id);
  await page.mouse.move(x, y, { steps: 4 });
  await page.mouse.up();
}

test('a step dragged into a loop hangs in it; one undo takes it out, one redo puts it back', async () => {
  await using opened = await open_workspace(LOOP, MOVE);
  const { page, problems } = opened;
  const before = await read(page);
  // The pointer goes to (24, 62) from the loop's corner, which puts the step's corner at (19, 42),
  // close to the loop's mouth.
  await drag(page, 'move', await near(page, 'loop', 24, 62));
  const after = await read(page);
  expect(after.connections.loop).toEqual({
    move: { type: 'input', input_type: 'statement', input_name: 'DO' },
  });
  await page.keyboard.press('Control+z');
  await expect.poll(() => read(page)).toEqual(before);
  await page.keyboard.press('Control+Shift+z');
  await expect.poll(() => read(page)).toEqual(after);
  expect(problems).toEqual([]);
});

// The first drag puts the step into the loop, so "where it came from" is a place inside another
// block and not a free spot. The second drag is then broken off in one of two ways.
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
  // One undo takes back the first drag, which shows that the broken-off one has left no entry of
  // its own in the history.
  await page.keyboard.press('Control+z');
  await expect.poll(async () => (await read(page)).connections.loop).toEqual({});
});

// Each row gives the target block, the place of the loop's corner relative to that block's corner,
// and the connections expected above the loop. In the first row the loop's corner falls right on
// 'rest', so 'top' must then lead to the loop. In the second it lies 16 to the left of and 40
// above 'top', and nothing comes before the loop.
test.each([
  ['between two steps closes round the lower one', 'rest', [0, 0], { top: { loop: { type: 'next' } } }],
  ['over the head of a script closes round it all', 'top', [-16, -40], {}],
] as const)('an empty loop dropped %s', async (_name, target, [x, y], above) => {
  const script = '<block type="pen_up" id="top" x="400" y="200"><next><block type="pen_up" id="rest"/></next></block>';
  await using opened = await open_workspace(LOOP, script);
  const { page } = opened;
  const before = await read(page);
  // Adding the grip of (5, 20) turns the wanted corner into a pointer position: for 'top' the
  // offset (-16, -40) becomes (-11, -20).
  await drag(page, 'loop', await near(page, target, x + 5, y + 20));
  const { connections } = await read(page);
  expect(connections).toMatchObject({
    ...above,
    loop: { [target]: { type: 'input', input_type: 'statement', input_name: 'DO' } },
  });
  await page.keyboard.press('Control+z');
  await expect.poll(() => read(page)).toEqual(before);
});

test('other buttons and fingers do not disturb a drag', async () => {
  await using opened = await open_workspace(LOOP, MOVE);
  const { page } = opened;
  const is_dragging = () => page.evaluate(() => workspace.gesture.is_dragging_block);
  await lift(page, 'move');
  // The cancel carries the id of another pointer than the one that drags, so the drag has to go
  // on.
  await page.evaluate(() => window.dispatchEvent(new PointerEvent('pointercancel', { pointerId: 7 })));
  await page.mouse.down({ button: 'right' });
  expect(await page.getByRole('menu').count()).toBe(0);
  expect(await is_dragging()).toBe(true);
  await page.mouse.move(...(await near(page, 'loop', 24, 62)));
  // The browser reports this as a mere move: a button is still down.
  await page.mouse.up();
  // The left button has been let go while the right one is still held, and that must be enough to
  // end the drag and join the step to the loop.
  expect(await is_dragging()).toBe(false);
  expect((await read(page)).connections.loop).toHaveProperty('move');
});

test('a value dropped on a number takes its place and gives it back', async () => {
  await using opened = await open_workspace(MOVE, SCORE);
  const { page } = opened;
  const before = await read(page);
  // Held at (5, 20) and brought to (8, 14), the value has its corner at (3, -6) from that of the
  // number.
  await drag(page, 'score', await near(page, 'ten', 8, 14));
  const covered = await read(page);
  expect(covered.connections.move).toEqual({ score: { type: 'input', input_type: 'value', input_name: 'steps' } });
  // While it is covered the number is missing from the saved blocks, and not just hidden.
  expect(covered.blocks.ten).toBeUndefined();
  await drag(page, 'score', [300, 600]);
  const after = await read(page);
  expect(after.connections.move).toEqual(before.connections.move);
  // The number comes back with its old id and content, so the two records can be compared whole.
  expect(after.blocks.ten).toEqual(before.blocks.ten);
});

test('a finger drags blocks and scrolls the workspace', async () => {
  await using opened = await open_workspace(LOOP, MOVE);
  const { page } = opened;
  // Touches with a path of their own are sent through the DevTools protocol, which ties this test
  // to Chromium.
  const touch = await page.context().newCDPSession(page);
  const slide = async ([x, y]: [number, number], [to_x, to_y]: [number, number]) => {
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: { x: number; y: number }[]) =>
      touch.send('Input.dispatchTouchEvent', { type, touchPoints: points });
    await send('touchStart', { x, y });
    // A short first move lets the engine tell a drag from a tap before the finger goes to its
    // goal.
    await send('touchMove', { x: x + 15, y: y + 15 });
    await send('touchMove', { x: to_x, y: to_y });
    await send('touchEnd');
  };
  await slide(await near(page, 'move', 5, 20), await near(page, 'loop', 24, 62));
  await expect.poll(async () => (await read(page)).connections.loop).toHaveProperty('move');
  const before = await page.evaluate(() => workspace.scroll_xy);
  await slide([500, 500], [530, 540]);
  // The whole way of the finger counts, from (500, 500) to (530, 540), including the short first
  // move: 30 across and 40 down.
  await expect.poll(() => page.evaluate(() => workspace.scroll_xy)).toEqual({ x: before.x + 30, y: before.y + 40 });
});

test('blocks come into the page when they come into view', async () => {
  await using opened = await open_workspace(LOOP, MOVE.replace('y="300"', 'y="9000"'));
  const { page } = opened;
  // Both blocks are counted together, so a result of 1 says that one of them is missing. Which one
  // is there is asked separately.
  const shown = () => page.evaluate(() => document.querySelectorAll('[data-id=move], [data-id=loop]').length);
  await expect.poll(shown).toBe(1);
  await expect.poll(() => page.locator('[data-id=loop]').count()).toBe(1);
  // A negative scroll brings lower parts into view. At a scale of 0.9 the block at 9000 lies at
  // 8100 pixels, which leaves it 100 below the origin of the view.
  await page.evaluate(() => workspace.scroll_to(0, -8000));
  await page.locator('[data-id=move]').getByText('steps').waitFor();
  await expect.poll(shown).toBe(1);
  // What was removed stays away, wherever one looks.
  await page.evaluate(() => workspace.clear());
  // This is where the loop used to be drawn, so a block kept by mistake would show up again here.
  await page.evaluate(() => workspace.scroll_to(0, 0));
  await at_rest(page);
  await expect.poll(shown).toBe(0);
});

test('a picture of all blocks has also those out of view, which then leave the page again', async () => {
  await using opened = await open_workspace(LOOP, MOVE.replace('y="300"', 'y="9000"'));
  const { page } = opened;
  // The count is taken inside the page, as elements cannot be handed over to the test. The three
  // are the loop, the step and the number in its slot.
  const drawn = await page.evaluate(() => workspace.draw_whole().querySelectorAll('[data-id]').length);
  expect(drawn).toBe(3);
  await expect.poll(() => page.locator('[data-id=move]').count()).toBe(0);
});

test('a block says what it does while the pointer rests on it, also on its slots', async () => {
  await using opened = await open_workspace(MOVE);
  const { page } = opened;
  await page.evaluate(() => workspace.get_block_by_id('move')?.set_tooltip(() => 'Goes on.'));
  // The pointer rests on the number, which has no tooltip set here, so the text has to come from
  // the step around it.
  await page.mouse.move(...(await near(page, 'ten', 8, 14)));
  await page.getByRole('tooltip', { name: 'Goes on.' }).waitFor();
  await page.mouse.move(700, 600);
  await expect.poll(() => page.getByRole('tooltip').count()).toBe(0);
});

test('a copy lands at the pointer under new ids, as the editor has changed it', async () => {
  await using opened = await open_workspace(MOVE);
  const { page } = opened;
  await page.evaluate(() => {
    // The hook gets the copied XML before it becomes blocks. Changing 10 to 25 there makes the
    // copy differ from its source, which proves that the hook's answer is what gets pasted.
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
  // Whatever does not bear one of the two old ids is a copy. Had the ids been reused, this list
  // would be empty.
  const copies = Object.values(blocks).filter(({ id }) => id !== 'move' && id !== 'ten');
  expect(copies.map(({ type, fields }) => [type, fields])).toEqual([
    ['self_go_forward', {}],
    ['math_number', { NUM: '25' }],
  ]);
  // A precision of -0.5 allows a difference below 10^0.5 / 2, about 1.6 pixels, which leaves room
  // for rounding.
  await expect
    .poll(() => near(page, copies[0]?.id ?? '', 0, 0))
    .toEqual([expect.closeTo(700, -0.5), expect.closeTo(500, -0.5)]);
});

test('a script of thousands of steps is copied whole, and one undo takes the copy away', async () => {
  // The 5999 blocks stand side by side within one next element and are loaded as a single chain.
  // With the first block they make 6000.
  const steps = '<block type="self_go_forward"/>'.repeat(5999);
  await using opened = await open_workspace(`<block type="self_go_forward" id="first"><next>${steps}</next></block>`);
  const { page, problems } = opened;
  const counts = await page.evaluate(() => {
    const count_stacks = () => workspace.get_top_blocks().map((top) => top.get_descendants().length);
    workspace.clipboard.copy([workspace.get_block_by_id('first') as never]);
    workspace.clipboard.paste([600, 200]);
    const pasted = count_stacks();
    workspace.undo();
    return [pasted, count_stacks()];
  });
  // After the paste there are two stacks of 6000, and after one undo a single one is left.
  expect(counts).toEqual([[6000, 6000], [6000]]);
  expect(problems).toEqual([]);
});

test('a step deleted from its menu leaves the steps around it joined', async () => {
  const steps = ['one', 'two', 'three'].map((id) => `<block type="pen_up" id="${id}">`);
  // Joining gives three opened blocks with a next between each pair. The two repeated endings
  // close 'three' and 'two', and the last tag closes 'one'.
  await using opened = await open_workspace(`${steps.join('<next>')}${'</block></next>'.repeat(2)}</block>`);
  const { page } = opened;
  await page.mouse.click(...(await near(page, 'two', 5, 20)), { button: 'right' });
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  // 'two' has no entry any more, and 'one' now leads straight to 'three'.
  await expect
    .poll(async () => (await read(page)).connections)
    .toEqual({ one: { three: { type: 'next' } }, three: {} });
});

test('a note is written, moved, folded, coloured and thrown away, each as one step to undo', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  const notes = async () => Object.values((await read(page)).comments);
  const note = page.locator('.blocklyNote');
  // Each step is paired with the part of the note that it must change. The whole state is recorded
  // after each one, for the way back.
  const steps: [do_it: () => Promise<void>, then: object][] = [
    [() => page.evaluate(() => workspace.add_note([300, 200])), { text: '', location: [300, 200] }],
    [
      async () => {
        // There is no click before the typing: a new note must have taken the focus by itself.
        await page.keyboard.type('Find seven keys before the night, '.repeat(9));
        await page.keyboard.press('Escape');
      },
      { text: 'Find seven keys before the night, '.repeat(9) },
    ],
    [
      async () => {
        const box = await note.boundingBox();
        const [x, y] = [(box?.x ?? 0) + 20, (box?.y ?? 0) + 8];
        await page.mouse.move(x, y);
        await page.mouse.down();
        // At a scale of 0.9 the 90 pixels are 100 workspace units, so the note goes from (300,
        // 200) to (400, 100).
        await page.mouse.move(x + 90, y - 90, { steps: 3 });
        await page.mouse.up();
      },
      { location: [400, 100] },
    ],
    [() => page.locator('.blocklyNoteFold').click(), { expanded: false }],
    [
      async () => {
        await note.click({ button: 'right' });
        await page.getByRole('menuitem', { name: 'Red' }).click();
      },
      { theme: 'RED_COMMENT' },
    ],
  ];
  const states = [await notes()];
  for (const [do_it, then] of steps) {
    await do_it();
    await expect.poll(notes).toMatchObject([then]);
    states.push(await notes());
  }
  // The last state is the present one and is left out. Five steps give six states, and each of the
  // five undos must bring back the one before, down to an empty workspace.
  for (const state of states.reverse().slice(1)) {
    await page.keyboard.press('Control+z');
    await expect.poll(notes).toEqual(state);
  }
  expect(problems).toEqual([]);
});
