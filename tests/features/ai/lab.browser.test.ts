import { expect, test } from 'vitest';
import { notice } from '../../support/browser.ts';
import { can_leave, save_to_local } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';
import {
  answer,
  cell,
  choose_entry,
  choose_file,
  edit_model,
  figure,
  lab_button,
  lab_of,
  open_new_model,
} from './lab_page.ts';
import { ai_project, lab_project } from './projects.ts';

const ODD_NAME = 'a"<b';

const file = (name: string, text: string) => ({ name, mimeType: '', buffer: Buffer.from(text) });

test('a model is made from a spreadsheet, and is there with its table when the file is opened again', async () => {
  await using made = await open_project(JSON.stringify(ai_project({ Cat: [] }, { toolbox: { ai_lab: true } })));
  const { page } = made;
  expect(await can_leave(page)).toBe(true);
  await open_new_model(page);
  await lab_button(page, 'Train').hover();
  await page.getByRole('tooltip', { name: 'At least 5 pieces of data' }).waitFor();
  await choose_file(page, file('broken.xlsx', 'PK\x03\x04 cut off'));
  await notice(page, 'File exception');
  const rows = [1, 2, 3, 4, 5].flatMap((weight) => [`${weight}kg,猫`, `${20 + weight},狗`]);
  await choose_file(page, file('pets.csv', ['weight,kind', ...rows].join('\n')));
  await lab_button(page, 'Unselected').last().click();
  await choose_entry(page, 'Classification');
  await lab_button(page, 'Unselected').click();
  // Refused, which leaves the menu open.
  await choose_entry(page, 'Classification');
  await choose_entry(page, 'Feature');
  await lab_button(page, 'Confirm').click();
  await answer(page, 'Confirm');
  await notice(page, 'Invalid data rows are deleted');
  await cell(page, 'Feature1 1').fill('a1.5');
  expect(await can_leave(page)).toBe(false);
  await lab_button(page, 'Train').click();
  await page.getByRole('switch').click();
  await lab_button(page, 'Start').click();
  await lab_button(page, 'Continue').waitFor();
  expect(await figure(page, 'epoch').textContent()).toBe('100 ');
  await lab_button(page, 'Finish').click();
  await page.locator('.blocklyFlyout').getByText('Add training data').first().waitFor();

  await using reopened = await open_project(JSON.stringify(await save_to_local(page)));
  await edit_model(reopened.page);
  expect(await Promise.all([1, 4].map((row) => cell(reopened.page, `Feature1 ${row}`).inputValue()))).toEqual([
    '1.5',
    '4kg',
  ]);
  await lab_button(reopened.page, 'Train').click();
  // A small window has room to try the model beside the network.
  await reopened.page.setViewportSize({ width: 1024, height: 768 });
  await lab_button(reopened.page, 'Network 1 +').click({ trial: true });
  await cell(reopened.page, 'Feature1').fill('24');
  await reopened.page.keyboard.press('Enter');
  expect(await lab_of(reopened.page).locator('caption').textContent()).toBe('Result 狗');
  // In high contrast the answers are as easy to read as the heading.
  await reopened.page.emulateMedia({ forcedColors: 'active', colorScheme: 'dark' });
  const texts = lab_of(reopened.page).locator('caption, td');
  const colours = await texts.evaluateAll((all) => all.map((text) => getComputedStyle(text).color));
  expect(new Set(colours).size).toBe(1);
  expect([...made.problems, ...reopened.problems]).toEqual([]);
});

test('the blocks of a model answer, add rows to it, and follow it when it is renamed or deleted', async () => {
  await using opened = await open_project(JSON.stringify(lab_project(ODD_NAME)));
  const { page } = opened;
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['constructor', 'large']);
  await page.getByRole('button', { name: 'Stop', exact: true }).click();
  expect(await can_leave(page)).toBe(false);

  const row = page.locator('.blocklySvg .blocklyWorkspace').getByText('training data').first();
  await row.click({ force: true });
  await page.keyboard.press('Delete');
  await row.waitFor({ state: 'detached' });
  await edit_model(page);
  expect(await cell(page, 'size 6').inputValue()).toBe('77');
  // Escape leaves the menu, and the lab stays.
  await page.locator('.ai-lab-item').first().click({ button: 'right' });
  await page.getByRole('menuitem').first().waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('menuitem').first().waitFor({ state: 'detached' });
  await cell(page, 'Name：').fill('Sizes');
  await lab_button(page, 'Save').click();
  await page.keyboard.press('Control+Z');
  await row.waitFor();
  const model_blocks = async () =>
    Object.values((await save_to_local(page)).theatre.actors.Cat?.block_data_json?.blocks ?? {})
      .filter(({ type }) => type.startsWith('ai_lab'))
      .map(({ fields, disabled }) => [fields.MODEL, Boolean(disabled)]);
  expect(await model_blocks()).toEqual(Array(3).fill(['Sizes', false]));

  await edit_model(page);
  await lab_button(page, 'Close').click();
  await page.locator('.ai_lab_model_button').last().click();
  await answer(page, 'Delete');
  expect(await model_blocks()).toEqual(Array(3).fill(['Sizes', true]));
  expect(opened.problems).toEqual([]);
});

test('a project whose AI package cannot be loaded opens, and is saved with its models', async () => {
  const project = lab_project(ODD_NAME);
  await using opened = await open_project(JSON.stringify(project), (page) =>
    page.route('**/ai_package*.js', (route) => route.abort()),
  );
  await notice(opened.page, 'network');
  expect((await save_to_local(opened.page)).ai_lab).toEqual(project.ai_lab);
});
