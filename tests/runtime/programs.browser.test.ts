import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Point } from '#document/project_document.ts';
import { note_out as note, OUT_PLACE, program_project } from '#runtime/testing/program_project.ts';
import { block, type TestPart, text } from '#vorn/testing';
import { at_rest, double_click } from '../support/browser.ts';
import { button, x_field } from '../support/editor.ts';
import { open_project, page_point, press_start, read_out } from '../support/program.ts';

const open_program = (...scenes: Parameters<typeof program_project>) => open_project(program_project(...scenes));

const start = block('start_on_click');
/** Not by the pointer: reading the notes takes clicks. */
const is_pressed = block('check_key', { key: '65', key_event_type: 'down' });

test('numbers, texts and steps come out as a child expects', async () => {
  const calculate = (A: TestPart, OP: string, B: TestPart) => block('math_arithmetic', { A, OP, B });
  const property = (attribute: string) => block('get_3', { sprite: '__self', attribute });
  await using opened = await open_program({
    Scene: {
      Cat: [
        [
          start,
          note(calculate(0.1, 'ADD', 0.2)),
          note(calculate(7, 'DIVIDE', 0)),
          note(calculate(text('3'), 'ADD', 4)),
          note(block('text_select_changeable', { STRING: text('hello'), NUM0: 4, NUM1: 2 })),
          block('self_point_towards', { degrees: 30 }),
          block('self_go_forward', { steps: 100 }),
          note(property('0')),
          note(property('1')),
        ],
      ],
    },
  });
  const { page, problems } = opened;
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['0.3', 'Infinity', '34', 'lle', '86.6', '50']);
  expect(problems).toEqual([]);
});

test('blocks can be used before the stage, and a program that starts then waits for it', async () => {
  const touches_red = block('bump_into_color', { sprite: '__self', color: '#ff0000' });
  const program = program_project({ Scene: { Cat: [[start, note(touches_red)]] } });
  await using opened = await open_project(program, (page) =>
    page.route('**/WebGLRenderer*', async (route) => {
      await press_start(page);
      await page.getByRole('button', { name: 'Stop', exact: true }).waitFor();
      await route.continue();
    }),
  );
  await expect.poll(() => read_out(opened.page)).toEqual(['false']);
  expect(opened.problems).toEqual([]);
});

test('a mistake stops the program and shows at the block that made it, also folded or in full screen; the keys move nothing then', async () => {
  const VAR = block('lists_get', { VAR: 'out' });
  const item = (type: string, INDEX: number, parts: Record<string, TestPart> = {}) =>
    block(type, { VAR, TYPE: 'first', INDEX, ...parts });
  await using opened = await open_program({
    Scene: {
      Cat: [
        [
          start,
          ...['a', 'b', 'c'].map((letter) => note(text(letter))),
          item('lists_delete', -10),
          item('lists_replace', 10, { VALUE: text('z') }),
          block('lists_insert_value', { VAR, INDEX: -1, VALUE: text('y') }),
          block('wait_until', { condition: is_pressed }),
          block('repeat_n_times', { times: 1, DO: [note(item('lists_get_value', 9))] }),
        ],
      ],
      Dog: [[start]],
    },
  });
  const { page } = opened;
  await page.locator('.blocklyWorkspace').getByText('repeat').click({ button: 'right', force: true });
  await page.getByRole('menuitem', { name: 'Fold' }).click();
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['b', 'c', 'z', 'y']);
  await page.getByRole('button', { name: 'Fullscreen' }).click();
  await page.locator('.leave-full-screen').waitFor();
  const { x, y } = (await page.locator('#theater-panel canvas').boundingBox()) as DOMRect;
  await page.mouse.click(x + 5, y + 5);
  await page.keyboard.down('ArrowRight');
  await page.keyboard.down('a');
  const notice = page.getByText('The No. 9 item does not exist. Please check again.');
  // Not below the stage.
  await notice.click({ trial: true });
  await page.getByRole('button', { name: 'Start', exact: true }).waitFor();
  await page.keyboard.down('ArrowRight');
  expect(await x_field(page).inputValue()).toBe('0');
  // It has unfolded for a look, which is no edit, and stays so when a co-editor does something there.
  await page.evaluate(() => {
    const note = { id: 'note', text: '', location: [0, 0], size: [200, 100], theme: 'YELLOW_COMMENT', expanded: true };
    const path = ['theatre', 'actors', 'Cat', 'block_data_json', 'comments', 'note'];
    ot_adapter.applyOpFromServer([[...path, { i: note }]], '7');
  });
  await page.locator('.blocklyNote').waitFor();
  expect(await notice.isVisible()).toBe(true);
  await button(page, 'Undo').click();
  expect(await button(page, 'Undo').isDisabled()).toBe(true);
  // The edit may have mended it.
  await notice.waitFor({ state: 'hidden' });
});

test('clones are counted and keep their numbers; one cannot clone itself', async () => {
  const mirror = block('mirror', { sprite: '__self' });
  const index = block('get_current_clone_index');
  const count = block('get_clone_num', { sprite: '__self' });
  const is_second = block('logic_compare', { A: index, OP: 'EQ', B: 2 });
  const x_of = (number: number) =>
    block('get_clone_index_property', { sprite: '__self', index: number, attribute: '0' });
  await using opened = await open_program({
    Scene: {
      Cat: [
        [
          start,
          block('repeat_n_times', { times: 3, DO: [mirror] }),
          // By then the second one has gone, and the others have moved.
          block('wait_until', { condition: block('logic_compare', { A: count, OP: 'EQ', B: 2 }) }),
          block('wait_until', { condition: block('logic_compare', { A: x_of(3), OP: 'EQ', B: 3 }) }),
          note(count),
          note(x_of(3)),
        ],
        [
          block('start_as_a_mirror', {
            DO: [
              block('self_change_coordinate', { coordinary: 'x', increase: 'increase', value: index }),
              block('controls_if', { IF0: is_second, DO0: [block('dispose_clone')] }),
              block('wait_until', { condition: is_pressed }),
              mirror,
            ],
          }),
        ],
      ],
    },
  });
  const { page } = opened;
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['2', '3']);
  await page.keyboard.down('a');
  await page.getByText('Clone cannot clone itself.').waitFor();
});

test('a message is heard in its own scene only', async () => {
  const hear = (name: string) => [block('self_listen', { message: text('go'), DO: [note(text(name))] })];
  const send = [start, block('self_broadcast_and_wait', { message: text('go') }), note(text('sent'))];
  await using opened = await open_program({ One: { Cat: [hear('cat'), send] }, Two: { Dog: [hear('dog')] } });
  await press_start(opened.page);
  await expect.poll(() => read_out(opened.page)).toEqual(['cat', 'sent']);
  expect(opened.problems).toEqual([]);
});

test('a click on a stack runs just that one, and another click ends it', async () => {
  const VAR = block('lists_get', { VAR: 'out' });
  const fail = note(block('lists_get_value', { VAR, TYPE: 'last' }));
  const walk = block('repeat_forever', { DO: [block('self_go_forward', { steps: 1 })] });
  await using opened = await open_program({
    Scene: {
      Cat: [
        // Its record does not say that it reports a value, as in older files.
        [block('get_3', { sprite: '__self', attribute: '0' })],
        [start, walk],
        [start, fail],
      ],
    },
  });
  const { page } = opened;
  const scripts = page.locator('.blocklySvg .blocklyWorkspace');
  const click_on = (text: string) => scripts.getByText(text, { exact: true }).first().click({ force: true });
  const running = page.locator('[filter*=blocklySelectedFilter]');
  const value = page.locator('#block-value');
  await click_on('of');
  await value.getByText('0', { exact: true }).waitFor();
  await click_on('forever');
  await value.waitFor({ state: 'hidden' });
  await running.waitFor();
  // With another one in the hidden toolbox, WebKit would draw nothing of the script.
  expect(await page.locator('#blocklySelectedFilter').count()).toBe(1);
  await click_on('forever');
  await running.waitFor({ state: 'detached' });
  // The round image on a hat is a part of it.
  const { x, y, height } = (await scripts.locator('.blockly_head_icon_wrapper').first().boundingBox()) as DOMRect;
  await page.mouse.click(x + 8, y + height / 2);
  await running.waitFor();
  await page.mouse.click(x + 30, y + height / 2);
  await running.waitFor({ state: 'detached' });
  await click_on('add');
  const error = page.getByText('The No. 0 item does not exist. Please check again.');
  await error.waitFor();
  // It would cover what is found.
  await page.keyboard.press('Control+f');
  await error.waitFor({ state: 'detached' });
});

test('what a stack that was clicked has done shows when it is over, until the hand takes something on the stage', async () => {
  const notes = ['1', '2', '3', '4', '5'];
  const move = block('self_set_position', { coordinary: 'x', value: 100 });
  await using opened = await open_program({ Scene: { Cat: [[...notes.map((item) => note(text(item))), move]] } });
  const { page } = opened;
  const run_stack = async () => {
    await page.locator('.blocklySvg .blocklyWorkspace').getByText('add').first().click({ force: true });
    await expect.poll(() => color_at(page, 100, 0)).toBe('0,0,255');
  };
  const drag = async (from: Point, to: Point) => {
    const [start, end] = [await page_point(page, from), await page_point(page, to)];
    await page.mouse.move(start.x, start.y);
    await page.mouse.down();
    await page.mouse.move(end.x, end.y, { steps: 3 });
    await page.mouse.up();
  };
  const { x, y } = OUT_PLACE;
  await run_stack();
  // Its list can be scrolled and saved.
  await drag({ x: x + 50, y: y - 150 }, { x: x + 50, y: y - 100 });
  expect(await read_out(page)).toEqual(notes);
  await drag({ x: 0, y: 0 }, { x: 50, y: 0 });
  await expect.poll(() => x_field(page).inputValue()).toBe('50');
  await page.keyboard.press('ArrowRight');
  await expect.poll(() => x_field(page).inputValue()).toBe('51');
  await run_stack();
  await drag({ x: x + 90, y: y - 10 }, { x: x + 110, y: y - 60 });
  await run_stack();
  expect(await read_out(page, { x: x + 20, y: y - 50 })).toEqual(notes);
});

test('what is added during a run leaves the game alone, and is there after it', async () => {
  const move = block('self_set_position', { coordinary: 'x', value: 100 });
  await using opened = await open_program({ Scene: { Cat: [[start, move]] } });
  const { page } = opened;
  const stage = () => page.locator('#theater-panel canvas').first().screenshot();
  const library = page.locator('#material-dialog');
  let arrive = () => {};
  const line = new Promise<void>((done) => (arrive = done));
  await button(page, 'Add sprites').click();
  await button(page, 'Material').click();
  await library.getByRole('button', { name: 'Boy', exact: true }).click();
  await page.route('**/boy_*.svg', (route) => line.then(() => route.continue()));
  await library.getByRole('button', { name: 'Confirm(1)', exact: true }).click();
  await press_start(page);
  await expect.poll(() => color_at(page, 100, 0)).toBe('0,0,255');
  const game = await stage();
  arrive();
  await button(page, 'Boy').waitFor();
  await at_rest(page);
  expect(game.equals(await stage())).toBe(true);

  await button(page, 'Scene').click();
  await button(page, 'copy scene').click();
  await button(page, '2 Scene(1)').first().waitFor();
  await at_rest(page);
  expect(await color_at(page, 100, 0)).toBe('0,0,255');
  await button(page, 'Stop').click();
  await expect.poll(() => color_at(page, 180, 0)).not.toBe('255,255,255');
});

test('the questions of a stack that runs by itself are answered with the mouse', async () => {
  const ask = block('self_ask', { text: text('Who?') });
  await using opened = await open_program({ Scene: { Cat: [[start, ask, note(block('get_answer')), ask]] } });
  const { page } = opened;
  await page.locator('.blocklySvg .blocklyWorkspace').getByText('ask', { exact: true }).first().click({ force: true });
  const input = page.locator('.stage-ask input');
  await input.click();
  await page.keyboard.type('Mia');
  // These keys are the text's, though they end the run where they change blocks.
  for (const key of ['a', 'c', 'v']) await page.keyboard.press(`Control+${key}`);
  await page.locator('.stage-ask button').click();
  await expect.poll(() => read_out(page)).toEqual(['Mia']);
  expect(await input.inputValue()).toBe('');
});

/** What a child sees at a place of the stage: red, green and blue. */
async function color_at(page: Page, x: number, y: number) {
  const image = await page.screenshot({ clip: { ...(await page_point(page, { x, y })), width: 1, height: 1 } });
  return page.evaluate(
    async (address) => {
      const image = new Image();
      image.src = address;
      await image.decode();
      const context = document.createElement('canvas').getContext('2d');
      context?.drawImage(image, 0, 0);
      return context?.getImageData(0, 0, 1, 1).data.slice(0, 3).join();
    },
    `data:image/png;base64,${image.toString('base64')}`,
  );
}

test('a pen draws and an effect colours, until the program stops', async () => {
  const go_to_x = (value: number) => block('self_set_position', { coordinary: 'x', value });
  const pen = [block('self_set_pen_size', { size: 10 }), block('self_set_pen_color', { color: '#ff0000' })];
  await using opened = await open_program({
    Scene: {
      Cat: [[start, ...pen, block('self_pen_down'), go_to_x(100), block('self_disappear')]],
      Dog: [[start, go_to_x(-200), block('self_set_effect_2', { scope: '2', val: 0 })]],
    },
  });
  const { page, problems } = opened;
  const colors = () => Promise.all([color_at(page, 50, 0), color_at(page, -200, 0)]);
  // Many children click twice: the second click must not stop what the first has started.
  await double_click(page.getByRole('button', { name: 'Start', exact: true }));
  await expect.poll(colors).toEqual(['255,0,0', '0,0,0']);
  await page.keyboard.press('Space');
  // Nor may it start again what the first has stopped.
  await double_click(page.getByRole('button', { name: 'Stop', exact: true }));
  await expect.poll(colors).toEqual(['255,255,255', '255,255,255']);
  expect(await page.getByRole('button', { name: 'Start', exact: true }).count()).toBe(1);
  expect(problems).toEqual([]);
});

test('an actor that the program has brought to the front stays there while the user looks at another scene', async () => {
  const black = block('self_set_effect_2', { scope: '2', val: 0 });
  const to_front = block('set_theatre_layer', { layer: 'peak' });
  const dog = [start, black, to_front, block('wait_until', { condition: is_pressed })];
  await using opened = await open_program({ One: { Cat: [], Dog: [dog] }, Two: { Fox: [] } });
  const { page, problems } = opened;
  await press_start(page);
  for (const [scene, actor, color] of [
    ['1 One', 'Dog', '0,0,0'],
    ['2 Two', 'Fox', '0,0,255'],
    ['1 One', 'Dog', '0,0,0'],
  ] as const) {
    await page.getByRole('button', { name: scene }).click();
    await page.locator('.entity').getByText(actor).waitFor();
    await expect.poll(() => color_at(page, 0, 0)).toBe(color);
  }
  expect(problems).toEqual([]);
});

test('a timer that the program has hidden is back when the program has ended by itself', async () => {
  const script = [start, block('show_hide_timer', { state: 'hide' }), note(1), block('terminate')];
  await using opened = await open_program({ Scene: { Cat: [script] } });
  const { page, problems } = opened;
  await press_start(page);
  await expect.poll(() => color_at(page, 286, 388)).toBe('251,207,88');
  expect(await page.getByRole('button', { name: 'Start', exact: true }).count()).toBe(1);
  expect(problems).toEqual([]);
});

test('a question can be read whole, also when it is long or its scene goes, and what was typed stays', async () => {
  const long = 'There was a moth that loved the moon. '.repeat(40);
  const ask = (question: string) => block('self_ask', { text: text(question) });
  const script = [start, ask(`${long}Why?`), ask('Who?'), note(block('get_answer'))];
  await using opened = await open_program({ One: { Cat: [script] }, Two: { Dog: [] } });
  const { page, problems } = opened;
  const input = page.locator('.stage-ask input');
  const above = page.locator('.stage-ask p');
  await press_start(page);
  await above.getByText(`${long}Why?`).waitFor();
  const top = await page_point(page, { x: 0, y: 450 });
  expect((await above.boundingBox())?.y).toBeGreaterThan(top.y);
  await input.fill('So');
  await input.press('Enter');
  await above.waitFor({ state: 'detached' }); // the actor says it
  await input.fill('Mi');
  for (const scene of ['2 Two', '1 One']) {
    await page.getByRole('button', { name: scene }).click();
    await above.getByText('Who?').waitFor();
  }
  await input.press('End');
  await page.keyboard.type('a\n');
  await expect.poll(() => read_out(page)).toEqual(['Mia']);
  expect(problems).toEqual([]);
});

test('questions come one after the other, and those of a run end with it', async () => {
  const ask = block('self_ask', { text: text('Which number?') });
  const with_4 = block('math_arithmetic', { A: block('get_answer'), OP: 'ADD', B: 4 });
  const script = [start, ask, note(with_4)];
  await using opened = await open_program({ Scene: { Cat: [script], Dog: [script] } });
  const { page, problems } = opened;
  const input = page.locator('.stage-ask input');
  const answer = async (typed: string) => {
    await input.fill(typed);
    await input.press('Enter');
  };
  await press_start(page);
  // Who is asked can type at once.
  await page.locator('.stage-ask input:focus').waitFor();
  await page.keyboard.type('0');
  await page.getByRole('button', { name: 'Fullscreen' }).click();
  await page.locator('.fullscreen .stage-ask input:focus').waitFor();
  await page.keyboard.type('07\n');
  await expect.poll(() => read_out(page)).toEqual(['0074']);
  expect(await input.inputValue()).toBe('');
  await page.getByRole('button', { name: 'Stop', exact: true }).click();
  await input.waitFor({ state: 'detached' });

  await press_start(page);
  await answer('１');
  await expect.poll(() => read_out(page)).toEqual(['5']);
  await answer('2');
  await expect.poll(() => read_out(page)).toEqual(['5', '6']);
  expect(await input.count()).toBe(0);
  expect(problems).toEqual([]);
});
