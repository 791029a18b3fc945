import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { FieldDropdown, Plyk as PlykRoot, WorkspaceSvg } from '#plyk';
import { open_page } from '../support/browser.ts';

declare const Plyk: typeof PlykRoot;
declare const workspace: WorkspaceSvg;

const SAY =
  '<block type="self_dialog" id="say" x="300" y="300">' +
  '<value name="text"><shadow type="text" id="words"><field name="TEXT">Hi!</field></shadow></value>' +
  '<value name="time"><shadow type="math_number" id="secs"><field name="NUM" constraints="2,60">5</field></shadow></value>' +
  '</block><block type="change_variable" id="change" x="300" y="400"/>' +
  '<block type="self_dialog" x="300" y="500"><value name="text"><shadow type="text" id="empty"/></value></block>';

async function open_workspace() {
  const opened = await open_page('packages/plyk/dev/');
  await opened.page.evaluate((text) => {
    workspace.clear();
    Plyk.xml.dom_to_workspace(Plyk.xml.text_to_dom(`<xml>${text}</xml>`), workspace);
    workspace.clear_undo();
  }, SAY);
  return opened;
}

const slot = (page: Page, id: string) => page.locator(`[data-id=${id}]`);
const value_of = (page: Page, id: string, field: string) =>
  page.evaluate(([block, name]) => workspace.get_block_by_id(block)?.get_field_value(name), [id, field] as const);

test('what is typed becomes the value as far as the field allows it, and is one step to undo', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const cases = [
    ['secs', 'NUM', '12', 'Enter', '12'],
    ['secs', 'NUM', '1', 'Enter', '2'],
    ['secs', 'NUM', '-', 'Enter', '5'],
    ['secs', 'NUM', '', 'Enter', '5'],
    ['secs', 'NUM', '2a.5.', 'Enter', '2.5'],
    ['secs', 'NUM', '+7', 'Enter', '7'],
    ['words', 'TEXT', 'Hello you', 'Enter', 'Hello you'],
    ['words', 'TEXT', '', 'Enter', ''],
    ['words', 'TEXT', 'Hello', 'Escape', 'Hi!'],
    ['empty', 'TEXT', 'Hello', 'Enter', 'Hello'],
  ] as const;
  for (const [id, field, typed, key, kept] of cases) {
    const before = await value_of(page, id, field);
    await slot(page, id).click();
    if (typed) await page.keyboard.type(typed);
    else await page.keyboard.press('Delete');
    await page.keyboard.press(key);
    await expect.poll(() => value_of(page, id, field), { message: `"${typed}" in ${field}` }).toBe(kept);
    expect(await page.locator('.blocklyHtmlInput').count()).toBe(0);
    await page.keyboard.press('Control+z');
    await expect.poll(() => value_of(page, id, field)).toBe(before);
    await expect.poll(() => page.evaluate(() => workspace.get_undo_stack().length)).toBe(0);
  }
});

test('what is typed is in the document at once, and kept when the workspace takes over', async () => {
  await using opened = await open_workspace();
  const { page, problems } = opened;
  await slot(page, 'secs').click();
  await page.keyboard.type('42');
  await expect.poll(() => value_of(page, 'secs', 'NUM')).toBe('42');
  await page.evaluate(() => workspace.set_scale(1));
  await expect.poll(() => page.locator('.blocklyHtmlInput').count()).toBe(0);
  await slot(page, 'words').click();
  await page.keyboard.type('Bye');
  await page.evaluate(() => workspace.clear());
  await expect.poll(() => page.locator('.blocklyHtmlInput').count()).toBe(0);
  expect(problems).toEqual([]);
});

test('an open field keeps what a co-editor types there meanwhile, and typing goes on from it', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  for (const [typed, value] of [
    ['', '3'],
    ['5', '35'],
  ] as const) {
    await slot(page, 'secs').click();
    await page.keyboard.type('42');
    await page.evaluate(() => workspace.get_block_by_id('secs')?.get_field('NUM')?.load_value('3'));
    await page.keyboard.type(typed);
    await page.keyboard.press('Enter');
    expect(await value_of(page, 'secs', 'NUM')).toBe(value);
  }
  // All of it is selected still: a letter takes its place.
  await slot(page, 'words').click();
  await page.evaluate(() => workspace.get_block_by_id('words')?.get_field('TEXT')?.load_value('Hello'));
  await page.keyboard.type('Bye');
  expect(await value_of(page, 'words', 'TEXT')).toBe('Bye');
  // The co-editor puts a block in its place: the next key is for nothing that is left.
  await page.evaluate(() => {
    const score = workspace.new_block('variables_get').output_connection;
    if (score) workspace.get_block_by_id('say')?.get_input('text')?.connection?.connect(score);
  });
  await page.keyboard.press('Backspace');
  expect(await page.evaluate(() => workspace.get_block_by_id('say')?.type)).toBe('self_dialog');
});

test('Tab goes from field to field of one statement, and back', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  await slot(page, 'words').click();
  for (const [typed, key] of [
    ['Hello', 'Tab'],
    ['7', 'Shift+Tab'],
    ['Bye', 'Tab'],
    ['8', 'Tab'],
  ] as const) {
    await page.keyboard.type(typed);
    await page.keyboard.press(key);
  }
  await expect.poll(() => page.locator('.blocklyHtmlInput').count()).toBe(0);
  expect([await value_of(page, 'words', 'TEXT'), await value_of(page, 'secs', 'NUM')]).toEqual(['Bye', '8']);
});

test('a word that an input method composes is seen at once and counts when it is complete', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const keyboard = await page.context().newCDPSession(page);
  await slot(page, 'words').click();
  await keyboard.send('Input.imeSetComposition', { text: 'ni hao', selectionStart: 6, selectionEnd: 6 });
  await expect.poll(() => slot(page, 'words').textContent()).toBe('ni hao');
  expect(await value_of(page, 'words', 'TEXT')).toBe('Hi!');
  await keyboard.send('Input.insertText', { text: '你好' });
  await expect.poll(() => value_of(page, 'words', 'TEXT')).toBe('你好');
});

test('a menu is chosen from by mouse and keys; what the program opens instead comes first', async () => {
  await using opened = await open_workspace();
  const { page } = opened;
  const open_menu = () =>
    page
      .locator('[data-id=change]')
      .getByText(/score|height|level/)
      .click({ force: true });
  await open_menu();
  await page.getByRole('menuitem', { name: 'level' }).click();
  await expect.poll(() => value_of(page, 'change', 'VAR')).toBe('level');
  await open_menu();
  await page.keyboard.press('ArrowUp');
  await page.keyboard.press('Enter');
  await expect.poll(() => value_of(page, 'change', 'VAR')).toBe('height');

  await page.evaluate(() => {
    const block = workspace.get_block_by_id('change');
    const field = block?.get_field('VAR') as FieldDropdown;
    if (block) block.show_editor = (set_value, value) => set_value(`${value} of the block`);
    field.show_editor();
    field.show_editor_extend = () => true;
    field.show_editor();
  });
  await expect.poll(() => value_of(page, 'change', 'VAR')).toBe('height of the block');
  await expect.poll(() => page.getByRole('menu').count()).toBe(0);
});
