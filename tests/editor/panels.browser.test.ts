import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Point, ProjectDocument, VariableRecord } from '#document/project_document.ts';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { stored_scripts } from '#runtime/testing/stored_scripts.ts';
import { block, text } from '#vorn/testing';
import { at_rest, double_click, notice } from '../support/browser.ts';
import { button, open_editor } from '../support/editor.ts';
import { open_project, page_point, press_start, read_out } from '../support/program.ts';

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

/** Reads something of the project's document. */
const read_project = <Value>(page: Page, read: (project: ProjectDocument) => Value) =>
  page.evaluate(`(${read})(ot_adapter.getDoc())`) as Promise<Value>;

test('a number that is typed moves the actor on the stage; the project takes it when the field is left', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const x_in_project = () => read_project(page, ({ theatre }) => Object.values(theatre.actors)[0]?.x);
  const image = () => page.locator('#theater-panel canvas').screenshot();
  const x = field(page, 'x');
  const placed = await x_in_project();
  expect(Number.isInteger(placed)).toBe(false);
  await x.fill('12');
  await x.press('Escape');
  await x.focus();
  await x.press('Tab');
  expect(await x_in_project()).toBe(placed);
  await x.fill('12');
  await x.press('Enter');
  await expect.poll(x_in_project).toBe(12);

  await x.focus();
  await page.evaluate(() => {
    const [actor = ''] = Object.keys(ot_adapter.getDoc()?.theatre.actors ?? {});
    ot_adapter.applyOpFromServer([['theatre', 'actors', actor, 'x', { r: true, i: 34 }]], '7');
  });
  await expect.poll(() => x.inputValue()).toBe('34');
  await x.press('Escape');
  await expect.poll(x_in_project).toBe(34);

  await x.fill('12');
  await x.press('a');
  await expect.poll(() => x.inputValue()).toBe('12');
  await x.press('ArrowLeft');
  await page.keyboard.insertText('。');
  await x.press('5');
  await expect.poll(() => x.inputValue()).toBe('1.52');
  await x.fill('12');
  await x.press('.');
  await x.press('5');
  await x.press('Tab');
  await expect.poll(() => x.inputValue()).toBe('12');
  const before = await image();
  await x.press('Control+a');
  await x.pressSequentially('50');
  await expect.poll(async () => before.equals(await image())).toBe(false);
  await expect.poll(x_in_project).toBe(12);
  // A press elsewhere may select another actor; the value still belongs to this one.
  await page.locator('#theater-panel').click({ position: { x: 30, y: 30 } });
  await expect.poll(x_in_project).toBe(50);

  const direction = field(page, 'Direction');
  await direction.fill('400');
  const arrow = page.locator('.property-rotation svg').first();
  await expect.poll(() => arrow.getAttribute('style')).toContain('rotate: -310deg');
  await direction.press('Enter');
  await expect.poll(() => direction.inputValue()).toBe('40');

  // The panels follow the project only once the package is there that a co-editor's new actor needs.
  const package_request = new Promise<Route>((resolve) => page.route('**/camera_extension-*.js', resolve));
  const scripts = stored_scripts('theirs', [block('set_camera_status', { status: 'true' })]);
  await page.evaluate((block_data_json) => {
    const [actor] = Object.values(ot_adapter.getDoc()?.theatre.actors ?? {});
    const theirs = { ...actor, id: 'theirs', block_data_json };
    ot_adapter.applyOpFromServer([['theatre', 'actors', 'theirs', { i: theirs }]], '7');
  }, scripts);
  const late = await package_request;
  const enter = async (typed: string, key = 'Enter') => {
    await x.fill(typed);
    await x.press(key);
    return x_in_project();
  };
  expect([await enter('5'), await enter('7', 'Escape'), await enter('50')]).toEqual([5, 5, 50]);
  await late.continue();
  expect(opened.problems).toEqual([]);
});

test('a co-editor changes nothing of what is being typed, and a field that was only entered nothing of theirs', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const change = (key: string, value: unknown) =>
    page.evaluate(
      ([key, value]) => {
        const [actor = ''] = Object.keys(ot_adapter.getDoc()?.theatre.actors ?? {});
        ot_adapter.applyOpFromServer([['theatre', 'actors', actor, String(key), { r: true, i: value }]], '7');
      },
      [key, value],
    );
  const [name, y] = [field(page, 'Name'), field(page, 'y')];
  const name_in_project = () => read_project(page, ({ theatre }) => Object.values(theatre.actors)[0]?.name);
  await name.fill('Bird');
  await change('y', 7);
  await expect.poll(() => y.inputValue()).toBe('7');
  await name.press('Enter');
  await expect.poll(name_in_project).toBe('Bird');

  await page.locator('#content_entity .entity-name').first().dblclick();
  const on_card = field(page, 'Change name');
  await on_card.waitFor();
  await change('name', 'Moth');
  await expect.poll(() => name.inputValue()).toBe('Moth');
  await on_card.press('Enter');
  await on_card.waitFor({ state: 'detached' });
  expect(await name_in_project()).toBe('Moth');

  const x = field(page, 'x');
  await x.fill('50');
  await change('lock', true);
  await button(page, 'Actor is locked').waitFor();
  await x.press('Enter');
  await expect.poll(() => read_project(page, ({ theatre }) => Object.values(theatre.actors)[0]?.x)).toBe(50);
  expect(opened.problems).toEqual([]);
});

test('a name that was changed after a click on it is reported, and not one that was taken back, or changed by the menu', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const on_card = field(page, 'Change name');
  let reports = '';
  page.on('request', (request) => (reports += decodeURIComponent(request.postData() ?? '')));
  for (const key of ['Enter', 'Escape']) {
    await page.locator('#content_entity .entity-name').first().dblclick();
    await on_card.fill(`Bird ${key}`);
    await on_card.press(key);
  }
  await button(page, 'Actor is visible').click();
  await expect.poll(() => reports).toContain('角色设置区-显示/隐藏');
  expect(reports.match(/角色栏-双击改名/g)).toHaveLength(1);

  await page.locator('.blocklyTreeRow[name="variable"]').click();
  await page.locator('#variable_widget .add-variable').click();
  await page.getByPlaceholder('New variable name').fill('score');
  // The first one leaves the name.
  for (const _ of [1, 2]) await page.keyboard.press('Enter');
  const name = page.locator('#variable_widget .name-input');
  const by_menu = async () => {
    await name.click({ button: 'right' });
    await page.getByRole('menuitem', { name: 'Modify Name' }).click();
  };
  for (const [typed, open] of [['points', by_menu] as const, ['lives', () => name.click()] as const]) {
    await open();
    await page.locator('.name-input:focus').fill(typed);
    await page.keyboard.press('Enter');
  }
  await button(page, 'Default: lives').click();
  await expect.poll(() => reports).toContain('变量-展开');
  expect(reports.match(/变量-双击改名/g)).toHaveLength(1);
});

test('scenes are added, chosen and removed; one that holds something asks first', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const scenes = page.locator('.scene-button');
  const shown = page.locator('.scene-button[aria-pressed="true"]');
  for (const count of [2, 3]) {
    await button(page, 'Add Scene').click();
    await expect.poll(() => scenes.count()).toBe(count);
    await page.locator(`#screen_${count}[aria-pressed="true"]`).waitFor();
  }
  const order = () => read_project(page, ({ theatre }) => theatre.scenes_order);
  const [, second, third] = await order();

  await page.locator('#screen_1').click();
  await page.locator('#screen_1[aria-pressed="true"]').waitFor();
  await page.locator('#screen_1').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'delete scene' }).click();
  await page.getByRole('heading', { name: 'Do you want to delete scene "Scene"?' }).waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(order).toEqual([second, third]);
  await expect.poll(() => shown.textContent()).toBe('1');

  await page.locator('#screen_2').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'delete scene' }).click();
  await expect.poll(order).toEqual([second]);
  expect(opened.problems).toEqual([]);
});

test('a press beside the open styles closes them, and still does what it is for', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const unfold = page.locator('.entity-selected .entity-unfold');
  await unfold.click();
  await page.locator('.entity-unfold[aria-expanded="true"]').waitFor();
  // It goes over to another card, and back.
  for (const card of ['.entity.of-scene', '.entity:not(.of-scene)']) {
    await page.locator(card).hover();
    await double_click(page.locator(card).locator('.entity-unfold'));
    await page.locator(`${card} .entity-unfold[aria-expanded="true"]`).waitFor();
  }
  const menu = page.locator('.context-menu-frame');
  await page.locator('.add-style').click();
  await menu.waitFor();
  await page.locator('.style-image').first().click();
  await menu.waitFor({ state: 'detached' });
  await page.locator('.style-item .entity-name').first().dblclick();
  await page.keyboard.type('Wings');
  await button(page, 'Start').click();
  await button(page, 'Stop').waitFor();
  expect(await read_project(page, ({ theatre }) => Object.values(theatre.styles).map(({ name }) => name))).toContain(
    'Wings',
  );
  expect(await unfold.getAttribute('aria-expanded')).toBe('false');
  // The program runs on while one is chosen.
  await unfold.click();
  await page.locator('.style-image').nth(1).click();
  await page.locator('.style_item_selected:has-text("(2)")').waitFor();
  await button(page, 'Stop').waitFor();
  expect(opened.problems).toEqual([]);
});

test('a costume is carried to another place, without the bullet of a list', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const names = () => page.locator('.style-item .entity-name').allTextContents();
  await page.locator('.entity-selected .entity-unfold').click();
  await page.locator('.entity-unfold[aria-expanded="true"]').waitFor();
  await at_rest(page);
  const [first, second, ...others] = await names();
  await page.locator('.style-image').nth(1).hover();
  await page.mouse.down();
  const carried = page.locator('.carried-item');
  expect(await carried.evaluate((copy) => getComputedStyle(copy).listStyleType)).toBe('none');
  const place = page.locator('.style-image').first();
  await place.hover({ position: { x: 50, y: 5 }, force: true });
  await page.locator('.guides-x').waitFor();
  await page.mouse.up();
  await expect.poll(names).toEqual([second, first, ...others]);
});

test('in the panel of scenes one is named, and dragged to another place', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await double_click(button(page, 'Scene'));
  const panel = page.getByRole('complementary', { name: 'Scene' });
  await panel.waitFor();
  await button(page, 'Add Scene').click();
  // A new scene waits for its name.
  await page.locator('.scene-name:focus').waitFor();
  await page.keyboard.type('Sea#');
  await page.keyboard.press('Enter');
  const names = () =>
    read_project(page, ({ theatre }) => theatre.scenes_order.map((id) => theatre.scenes[id]?.screen_name));
  await expect.poll(names).toEqual(['Scene', 'Sea']);
  await panel.locator('.scene-name').last().click();
  await page.locator('.scene-name:focus').waitFor();
  await page.keyboard.type('Lake');
  await page.keyboard.press('Escape');
  await page.locator('.scene-name:focus').waitFor({ state: 'detached' });
  expect(await names()).toEqual(['Scene', 'Sea']);

  await at_rest(page);
  const [first, last] = await Promise.all([0, 1].map((index) => panel.locator('li').nth(index).boundingBox()));
  // The buttons of a scene that is not chosen go out of sight with the pointer, and their tips with them.
  const over_delete = { x: (first?.x ?? 0) + 112, y: (first?.y ?? 0) + 18 };
  await page.mouse.move(over_delete.x, over_delete.y + 40);
  await page.mouse.move(over_delete.x, over_delete.y);
  await page.mouse.move(over_delete.x, (last?.y ?? 0) + 60);
  await at_rest(page);
  expect(await page.getByRole('tooltip').count()).toBe(0);

  const drag_last_up = async () => {
    await page.mouse.move((last?.x ?? 0) + 40, (last?.y ?? 0) + 20);
    await page.mouse.down();
    await page.locator('.carried-item').waitFor();
    await page.mouse.move((first?.x ?? 0) + 40, (first?.y ?? 0) + 5, { steps: 3 });
    await page.locator('.guides-x').waitFor();
  };
  await drag_last_up();
  await page.keyboard.press('Escape');
  await page.mouse.up();
  await expect.poll(names).toEqual(['Scene', 'Sea']);
  // Outside of the list it goes back.
  await drag_last_up();
  await page.mouse.move(600, (first?.y ?? 0) + 5, { steps: 3 });
  await page.locator('.guides-x').waitFor({ state: 'detached' });
  await page.mouse.up();
  await page.locator('.carried-item').waitFor({ state: 'detached' });
  expect(await names()).toEqual(['Scene', 'Sea']);
  await drag_last_up();
  await page.mouse.up();
  await expect.poll(names).toEqual(['Sea', 'Scene']);

  await page.locator('#theater-panel').click({ position: { x: 400, y: 30 } });
  await panel.waitFor({ state: 'hidden' });
  expect(opened.problems).toEqual([]);
});

test('variables and lists are made above their blocks, named and filled', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const variables = () =>
    read_project(page, ({ variables }) => Object.values(variables).map(({ name, value }) => [name, value]));
  const make = async (category: string, name: string) => {
    await page.locator(`.blocklyTreeRow[name="${category}"]`).click();
    await page.locator(`#${category}_widget .add-variable`).click();
    await page.getByPlaceholder(`New ${category} name`).fill(name);
    // The first one leaves the name.
    await page.keyboard.press('Enter');
    await page.keyboard.press('Enter');
    await page.locator(`#${category}_widget .variable-item`).last().waitFor();
  };
  await make('variable', 'score');
  await button(page, 'Default: score').click();
  await page.locator('.initial-value input').fill('３.50');
  await page.locator('.initial-value input').press('Enter');
  await expect.poll(variables).toEqual([['score', 3.5]]);
  await page.evaluate(() => {
    const [id = ''] = ot_adapter.getDoc()?.variable_order ?? [];
    ot_adapter.applyOpFromServer([['variables', id, 'value', { r: true, i: '007' }]], '7');
  });
  await expect.poll(() => page.locator('.initial-value input').inputValue()).toBe('007');
  await page.locator('.initial-value input').click();
  await page.keyboard.press('Enter');
  expect(await variables()).toEqual([['score', '007']]);

  const name = page.locator('#variable_widget .name-input');
  await name.click();
  await page.locator('.name-input:focus').waitFor();
  await page.keyboard.type('1 up');
  await page.keyboard.press('Enter');
  await notice(page, 'Invalid Name');
  await page.locator('.name-input:focus').waitFor();
  await page.keyboard.type('points');
  await page.keyboard.press('Enter');
  await expect.poll(variables).toEqual([['points', '007']]);
  await name.click();
  await page.locator('.name-input:focus').waitFor();
  await page.evaluate(() => {
    const [points = ''] = Object.keys(ot_adapter.getDoc()?.variables ?? {});
    ot_adapter.applyOpFromServer([['variables', points, 'name', { r: true, i: 'lives' }]], '7');
  });
  await expect.poll(() => name.inputValue()).toBe('lives');
  await page.keyboard.press('Enter');
  await expect.poll(variables).toEqual([['lives', '007']]);

  await make('list', 'items');
  await button(page, 'Value of List: items').click();
  const paste = (text: string) =>
    page.evaluate((pasted) => {
      const clipboardData = new DataTransfer();
      clipboardData.setData('text/plain', pasted);
      const event = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
      (document.activeElement ?? document.body).dispatchEvent(event);
    }, text);
  await page.getByText('No item added').waitFor();
  await paste('a\nb\nc');
  await field(page, '2').click();
  await paste('x\ny\nz\nto go\nto go, too');
  // Row after row comes under the pointer.
  await double_click(button(page, 'Delete 5'));
  await field(page, 'Count').fill('6');
  await page.keyboard.press('Enter');
  // Enter leads to the empty row, and adds one after the last.
  await field(page, '5').press('Enter');
  await page.keyboard.type('１２');
  await page.keyboard.press('Enter');
  await page.keyboard.type('13');
  // A co-editor removes something else meanwhile, and then the list itself.
  const remove_next = () =>
    page.evaluate(() => {
      const last = Number(ot_adapter.getDoc()?.variable_order.length) - 1;
      const id = String(ot_adapter.getDoc()?.variable_order[last]);
      ot_adapter.applyOpFromServer(
        [
          ['variables', id, { r: true }],
          ['variable_order', last, { r: true }],
        ],
        '7',
      );
    });
  for (const left of [[['items', []]], []]) {
    await remove_next();
    await expect.poll(variables).toEqual(left);
  }
  await page.keyboard.press('Escape');
  await button(page, 'Keep working').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await expect.poll(variables).toContainEqual(['items', ['a', 'x', 'y', 'z', 'c', 12, 13]]);

  const remove = async (name: string) => {
    await page.locator('.variable-item', { has: page.locator(`[aria-label="Delete: ${name}"]`) }).hover();
    await button(page, `Delete: ${name}`).click();
  };
  await remove('items');
  await page.getByRole('dialog', { name: 'Delete “items”?' }).getByRole('button', { name: 'Cancel' }).click();
  await make('variable', 'spare');
  await remove('spare');
  await expect.poll(async () => (await variables()).map(([name]) => name)).toEqual(['items']);
  expect(opened.problems).toEqual([]);
});

test('colours are picked from the stage one after the other, and what has them is neither chosen nor moved', async () => {
  const pen = block('self_set_pen_color', { color: '#ff0000' });
  await using opened = await open_project(program_project({ Scene: { Cat: [[pen]], Dog: [] } }));
  const { page } = opened;
  const colour = () =>
    read_project(page, ({ theatre }) => {
      const [first] = Object.values(theatre.actors.Cat?.block_data_json.blocks ?? {});
      return first?.fields.color;
    });
  const take_eyedropper = async () => {
    const script = await page.locator('.blocklySvg .blocklyBlockCanvas > .blocklyBlock').boundingBox();
    if (!script) throw new Error('The script is gone.');
    await page.mouse.click(script.x + script.width - 28, script.y + script.height / 2);
    await page.locator('svg:has(.picker_color)').click();
  };
  // The middle of the stage shows the dog, whose corner is under a button of the cat's frame, and its lower half nothing.
  for (const [x, y, picked] of [
    [10, 0, '#0000ff'],
    [10, -300, '#ffffff'],
    [28, 28, '#0000ff'],
  ] as const) {
    await take_eyedropper();
    const place = await page_point(page, { x, y });
    // The lens follows the pointer.
    await page.mouse.move(place.x - 9, place.y);
    await page.locator('.magnifier').waitFor();
    await page.mouse.move(place.x, place.y, { steps: 3 });
    await page.mouse.down();
    await page.mouse.move(place.x + 50, place.y);
    await page.mouse.up();
    await expect.poll(colour).toBe(picked);
  }
  // Who is quick need not wait for the lens.
  const below = await page_point(page, { x: 10, y: -300 });
  await take_eyedropper();
  await page.mouse.click(below.x, below.y);
  await page.locator('.magnifier').waitFor({ state: 'detached' });
  await expect.poll(colour).toBe('#ffffff');
  // A finger takes the colour where it is lifted.
  const middle = await page_point(page, { x: 10, y: 0 });
  await take_eyedropper();
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', below);
  await touch('touchMove', { x: below.x, y: below.y - 40 });
  await page.locator('.magnifier').waitFor();
  await touch('touchMove', middle);
  await touch('touchEnd');
  await page.locator('.magnifier').waitFor({ state: 'detached' });
  await expect.poll(colour).toBe('#0000ff');
  expect(await page.locator('.entity-selected').innerText()).toBe('Cat');
  expect(await read_project(page, ({ theatre }) => theatre.actors.Dog?.x)).toBe(0);
});

test('an input method doubles no letter, keeps its keys, and leaves the word that it was making', async () => {
  const pen = block('self_set_pen_color', { color: '#ff0000' });
  await using opened = await open_project(program_project({ Scene: { Cat: [[pen]] } }));
  const { page } = opened;
  const keyboard = await page.context().newCDPSession(page);
  const compose = async (word: string) => {
    for (let end = 1; end <= word.length; end += 1)
      await keyboard.send('Input.imeSetComposition', {
        text: word.slice(0, end),
        selectionStart: end,
        selectionEnd: end,
      });
  };
  const name = field(page, 'Name');
  await name.fill('');
  await compose('hua');
  await keyboard.send('Input.insertText', { text: '花' });
  // In Safari the key that ends a word comes after it.
  await name.dispatchEvent('keydown', { key: 'Escape', keyCode: 229 });
  await compose('mao');
  await page.locator('.blocklySvg .blocklyColourRect').first().click({ force: true });
  await expect.poll(() => read_project(page, ({ theatre }) => theatre.actors.Cat?.name)).toBe('花mao');

  const hex = page.locator('.colour-palette .hex input');
  await hex.fill('');
  await compose('ff');
  await keyboard.send('Input.insertText', { text: 'ff' });
  await expect.poll(() => hex.inputValue()).toBe('FF');
});

test('while a program runs the list shows the sprites of its scene, and a press on one goes there', async () => {
  const start = block('start_on_click');
  await using opened = await open_project(
    program_project({
      Home: { Cat: [[start, block('switch_to_screen', { screen: 2 })]], Dog: [[start]] },
      Sea: { Fish: [[start]] },
    }),
  );
  const { page, problems } = opened;
  const cards = page.locator('.entity:not(.of-scene)');
  await press_start(page);
  await expect.poll(() => cards.allInnerTexts()).toEqual(['Fish']);
  await cards.click();
  await page.locator('.entity-selected:has-text("Fish")').waitFor();
  await button(page, 'Stop').click();
  await button(page, 'Start').waitFor();
  expect(await cards.allInnerTexts()).toEqual(['Fish']);
  expect(problems).toEqual([]);
});

test('a scene is chosen again that a running program has left; the one where it is does not start anew', async () => {
  const entered = (name: string) => [block('on_running_group_activated'), note_out(text(name))];
  await using opened = await open_project(
    program_project({
      Home: { Cat: [[block('start_on_click'), block('switch_to_screen', { screen: 2 })], entered('Home')] },
      Sea: { Fish: [entered('Sea')] },
    }),
  );
  const { page } = opened;
  const scene = (number: number) => page.locator(`#screen_${number}`);
  await press_start(page);
  await page.locator('#screen_2[aria-pressed="true"]').waitFor();
  await scene(2).click();
  await page.locator('.entity-selected.of-scene').waitFor();
  await scene(1).click();
  await page.locator('#screen_1[aria-pressed="true"]').waitFor();
  await expect.poll(() => read_out(page)).toEqual(['Sea', 'Home']);
});

test('after a run the panel has the place where the actor stands again, not the one to which it was dragged', async () => {
  const project: ProjectDocument = JSON.parse(program_project({ Home: { Cat: [[block('start_on_click')]] } }));
  Object.assign(project.theatre.actors.Cat ?? {}, { draggable: true });
  await using opened = await open_project(JSON.stringify(project));
  const { page } = opened;
  const x = field(page, 'x');
  await press_start(page);
  const [from, to] = [await page_point(page, { x: 0, y: 0 }), await page_point(page, { x: 100, y: 0 })];
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await page.mouse.move(to.x, to.y, { steps: 5 });
  await page.mouse.up();
  await expect.poll(async () => Number(await x.inputValue())).toBeGreaterThan(90);
  await button(page, 'Stop').click();
  await expect.poll(() => x.inputValue()).toBe('0');

  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await page.mouse.move(to.x, to.y, { steps: 5 });
  await expect.poll(async () => Number(await x.inputValue())).toBeGreaterThan(90);
  // A start ends the drag.
  await button(page, 'Start').press('Enter');
  await button(page, 'Stop').waitFor();
  await page.mouse.up();
  await button(page, 'Stop').click();
  await expect.poll(() => x.inputValue()).toBe('0');
  expect(opened.problems).toEqual([]);
});

test('a new variable is not given a name that a co-editor takes meanwhile, nor an owner that a co-editor removes', async () => {
  await using opened = await open_project(program_project({ Home: {}, Sea: {} }));
  const { page } = opened;
  await page.locator('.blocklyTreeRow[name="variable"]').click();
  await page.locator('#variable_widget .add-variable').click();
  await page.getByPlaceholder('New variable name').fill('score');
  const confirm = button(page, 'Ok');
  await expect.poll(() => confirm.isEnabled()).toBe(true);
  await page.evaluate(() => {
    const theirs = {
      id: 'theirs',
      type: 'any',
      is_global: true,
      name: 'score',
      value: 0,
      visible: true,
      theme: 'common',
    };
    ot_adapter.applyOpFromServer([['variables', theirs.id, { i: theirs }]], '7');
  });
  await expect.poll(() => confirm.isEnabled()).toBe(false);

  const own = page.getByRole('radio', { name: 'Sprite' });
  await own.click();
  await page.getByPlaceholder('New variable name').fill('lives');
  await page.evaluate(() => {
    const [home = ''] = ot_adapter.getDoc()?.theatre.scenes_order ?? [];
    const ops = [
      ['theatre', 'scenes', home, { r: true }],
      ['theatre', 'scenes_order', 0, { r: true }],
    ];
    ot_adapter.applyOpFromServer(ops as never, '7');
  });
  await own.waitFor({ state: 'detached' });
  await button(page, 'Got it').click();
  await confirm.click();
  await expect
    .poll(() => read_project(page, ({ variables }) => Object.values(variables).find(({ name }) => name === 'lives')))
    .toMatchObject({ is_global: true });
  expect(opened.problems).toEqual([]);
});

async function open_long_list(length: number) {
  const project: ProjectDocument = JSON.parse(program_project({ Scene: { Cat: [] } }));
  for (let at = 0; at < length; at++) {
    const id = `variable ${at}`;
    project.variables[id] = { ...project.variables.out, id, name: id, type: 'any', value: at } as VariableRecord;
    project.variable_order.push(id);
  }
  const opened = await open_project(JSON.stringify(project));
  await opened.page.getByText('Variable', { exact: true }).click();
  return { ...opened, items: opened.page.locator('.variable-item') };
}

test('whoever scrolls down a long list of variables comes to its end', async () => {
  await using opened = await open_long_list(300);
  const { page, items } = opened;
  await items.first().hover();
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 2000);
      return items.last().locator('.name-input').isVisible();
    })
    .toBe(true);
});

test('a finger scrolls a long list of variables, and carries the one on which it has rested', async () => {
  await using opened = await open_long_list(40);
  const { page, items } = opened;
  const fingers = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints });
  // The flyout slides in.
  await at_rest(page);
  const place = async (at: number) => {
    const { x = 0, y = 0, height = 0 } = (await items.nth(at).boundingBox()) ?? {};
    return { x: x + 100, y: y + height / 2 };
  };
  const start = await place(12);
  await touch('touchStart', start);
  for (const way of [20, 100, 200]) await touch('touchMove', { ...start, y: start.y - way });
  await touch('touchEnd');
  await expect.poll(() => place(12)).toEqual({ ...start, y: start.y - 200 });

  const [from, to] = [await place(12), await place(15)];
  await touch('touchStart', from);
  await page.locator('.carried-item').waitFor();
  for (const y of [from.y + 30, to.y + 5]) await touch('touchMove', { ...from, y });
  await page.locator('.guides-x').waitFor();
  await touch('touchEnd');
  const names = () =>
    items.locator('.name-input').evaluateAll((inputs) => inputs.map((input) => input.getAttribute('title')));
  await expect.poll(async () => (await names()).indexOf('variable 12')).toBe(15);
  expect(await place(12)).toEqual(from);
  expect(opened.problems).toEqual([]);
});
