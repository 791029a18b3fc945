import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block, call, define, get, text } from '#vorn/testing';
import { at_rest, notice } from '../support/browser.ts';
import { button, choose_in_menu, save_to_local } from '../support/editor.ts';
import { open_project, press_start, read_out } from '../support/program.ts';

const scripts = (page: Page) => page.locator('.blocklySvg .blocklyWorkspace');

/** How many pairs of the scripts that are seen lie less than 8 px apart. */
const count_touching = (page: Page) =>
  page.evaluate(() => {
    const bodies = [...document.querySelectorAll('.blocklyBlockCanvas > .blocklyBlock')].map((block) =>
      block.getBoundingClientRect(),
    );
    const are_touching = (a: DOMRect, b: DOMRect) =>
      a.left < b.right + 8 && b.left < a.right + 8 && a.top < b.bottom + 8 && b.top < a.bottom + 8;
    return bodies.flatMap((a, index) => bodies.slice(index + 1).filter((b) => are_touching(a, b))).length;
  });

test('a script that is pasted into another project runs there: what it needs comes along', async () => {
  const hero = [
    block('start_on_click'),
    block('mobile_vibrate', { mobile: 'mobile_1' }),
    block('self_broadcast', { message: block('broadcast_input', { MESSAGE: 'go' }) }),
    call('greet'),
  ];
  const greet = define('greet', [], note_out(text('hello')), call('ask'));
  const ask = define('ask', [], note_out(get('score')));
  const project = JSON.parse(program_project({ scene: { hero: [hero], other: [[greet], [ask]] } }));
  project.variables.score = { ...project.variables.out, id: 'score', name: 'score', type: 'any', value: 5 };
  project.variable_order.push('score');
  await using opened = await open_project(JSON.stringify(project));
  const { page, problems } = opened;
  await page.getByRole('treeitem', { name: 'Gamepad' }).waitFor();
  await page.locator('.entity', { hasText: 'hero' }).click();
  await scripts(page).getByText('greet').waitFor();
  await scripts(page)
    .locator('.blocklyBlock')
    .first()
    .click({ position: { x: 12, y: 14 } });
  await page.keyboard.press('Control+c');

  await choose_in_menu(page, 'File', 'New Project');
  await button(page, 'New Blank Project').click();
  await page.locator('.entity', { hasText: 'hero' }).waitFor({ state: 'detached' });
  await page.mouse.move(700, 300);
  await page.keyboard.press('Control+v');
  await notice(page, 'Category "Gamepad" has been automatically added');
  await page.getByRole('treeitem', { name: 'Gamepad' }).waitFor();
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['hello', '5']);
  expect(await count_touching(page)).toBe(0);
  const { broadcasts, variables } = await save_to_local(page);
  expect(Object.values(broadcasts).flat()).toContain('go');
  expect(Object.values(variables).map(({ name }) => name)).toEqual(['out', 'score']);
  const places = Object.values(variables).map(({ position }) => JSON.stringify(position));
  expect(new Set(places)).toHaveLength(2);
  expect(problems).toEqual([]);
});

test('a script that is pasted while a project still opens goes into that project', async () => {
  let send_image = () => {};
  const image = new Promise<void>((resolve) => {
    send_image = resolve;
  });
  await using opened = await open_project(program_project({ scene: { hero: [[block('start_on_click')]] } }));
  const { page, services } = opened;
  await page.locator('.entity', { hasText: 'hero' }).click();
  const start = scripts(page).getByText('when game starts');
  await start.click({ force: true });
  await page.keyboard.press('Control+c');

  await page.route('**/late.svg', async (route) => {
    await image;
    await route.fulfill({
      contentType: 'image/svg+xml',
      body: '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>',
    });
  });
  const next = JSON.parse(program_project({ scene: { other: [] } }));
  next.theatre.styles.blue.url = `${services.url}/late.svg`;
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    choose_in_menu(page, 'File', 'Open Local File'),
  ]);
  const requested = page.waitForRequest('**/late.svg');
  await chooser.setFiles({
    name: 'next.tpx4',
    mimeType: 'application/json',
    buffer: Buffer.from(JSON.stringify(next)),
  });
  await requested;
  await page.keyboard.press('Control+v');
  send_image();
  await page.locator('.entity', { hasText: 'other' }).waitFor();
  await start.waitFor();
});

test('scripts that are dropped on the card of another sprite cover none of those there', async () => {
  const long = Array.from({ length: 3 }, (_, n) => note_out(text(`a long text on a wide block, number ${n}`)));
  const project: ProjectDocument = JSON.parse(program_project({ scene: { hero: [long], other: [long] } }));
  for (const { block_data_json } of Object.values(project.theatre.actors))
    for (const block of Object.values(block_data_json.blocks))
      if (block.type === 'lists_append') block.comment = 'Another line';
  await using opened = await open_project(JSON.stringify(project));
  const { page } = opened;
  await page.locator('.entity', { hasText: 'hero' }).click();
  const shown = page.locator('.blocklyBlockCanvas > .blocklyBlock');
  const card = page.locator('.entity', { hasText: 'other' });
  const target = await card.boundingBox();
  if (!target) throw new Error('There is no card.');
  for (const _ of [1, 2]) {
    await at_rest(page);
    await shown.first().hover({ position: { x: 8, y: 14 } });
    await page.mouse.down();
    await page.mouse.move(target.x + 20, target.y + 20, { steps: 5 });
    await page.mouse.up();
  }
  await card.click();
  await expect.poll(() => shown.count()).toBe(3);
  expect(await count_touching(page)).toBe(0);
});

test('a script is pasted into the sprite that was chosen, but not by whoever has tried to copy that sprite', async () => {
  await using opened = await open_project(program_project({ scene: { hero: [[note_out(text('hello'))]], other: [] } }));
  const { page } = opened;
  const card = (name: string) => page.locator('.entity', { hasText: name });
  const shown = page.locator('.blocklyBlockCanvas > .blocklyBlock');
  const press = (key: string) => page.keyboard.press(`ControlOrMeta+${key}`);
  await card('hero').click();
  await at_rest(page);
  await shown.click({ position: { x: 8, y: 14 } });
  await press('c');
  await card('other').click();
  await expect.poll(() => shown.count()).toBe(0);
  await press('v');
  await expect.poll(() => shown.count()).toBe(1);
  await press('x');
  await expect.poll(() => shown.count()).toBe(0);
  await press('v');
  await expect.poll(() => shown.count()).toBe(1);
  await card('other').click();
  await press('c');
  await press('v');
  await at_rest(page);
  expect(await shown.count()).toBe(1);
});
