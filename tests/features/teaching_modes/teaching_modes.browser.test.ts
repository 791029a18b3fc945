import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { BlockRecord } from '#plyk';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block, define, text } from '#vorn/testing';
import sample from '../../../services/jumping_velmora.json';
import { start_test_services } from '../../../services/testing.ts';
import { connect_browser, notice, open_page, remember, type Services } from '../../support/browser.ts';
import { button, editor_is_ready, open_category, open_editor, save_to_local, x_field } from '../../support/editor.ts';
import { open_project, page_point, press_start, read_out } from '../../support/program.ts';
import { drag, paint_new_sprite, painter_button } from '../painter/painter_page.ts';
import { open_as, sees_people } from '../realtime/editors.ts';
import { make_team, type User } from '../realtime/team.ts';

declare const show_switch_mode_dialog: () => void;

/** Changes are followed only in records with such ids. */
const BEN = crypto.randomUUID();

async function switch_to(page: Page, mode: string) {
  await page.evaluate(() => show_switch_mode_dialog());
  await page.getByRole('button', { name: mode }).click();
}

/** Measuring a block that says this fails once in a drawing of many, and once more by itself. */
const spoil_block = (page: Page, words: string) =>
  page.evaluate((spoilt) => {
    const { getBBox } = SVGGraphicsElement.prototype;
    let failures = 0;
    SVGGraphicsElement.prototype.getBBox = function () {
      if (!this.textContent?.includes(spoilt) || ++failures > 2) return getBBox.call(this);
      throw new Error('It has no box.');
    };
  }, words);

test('what a teacher hides is saved, is kept from the class, and still runs', async () => {
  const says = (words: string, id?: string) => [block('start_on_click', {}, id), note_out(text(words))];
  const project = JSON.parse(
    program_project({ scene: { anna: [says('stack', 'secret'), [block('self_appear')]], [BEN]: [says('actor')] } }),
  );
  const scripts = project.theatre.actors.anna.block_data_json;
  const [x, y] = scripts.blocks.secret.location;
  scripts.comments = {
    // Some files have notes that were hidden with a script.
    task: { id: 'task', text: 'Task', location: [x, y - 140], visible: 'translucent' },
  };
  await using opened = await open_project(JSON.stringify(project));
  const { page, problems } = opened;
  const notes_seen = () => page.locator('.blocklyNote:visible').allTextContents();
  const card = (id: string) => page.locator(`.entity[data-entity-id="${id}"]`);
  const secret = page.locator('[data-id=secret]');
  await switch_to(page, 'Configuration mode');
  // Whoever prepares a lesson may need an extension for it.
  await button(page, 'Blocks Lab').waitFor();
  await button(page, 'Manage').click();
  await page.getByRole('checkbox', { name: 'Pen' }).click();
  // The blocks of a model are nothing without its names.
  await button(page, 'AI2.0').click();
  const example = page.locator('.toolbox-manager-blocks label:has([aria-label^=ai_lab]) img').first();
  expect(await example.evaluate((image) => getComputedStyle(image).opacity)).toBe('1');
  await expect.poll(async () => (await example.boundingBox())?.width).toBeGreaterThan(200);
  await spoil_block(page, 'wait until');
  await button(page, 'Control').click();
  await page.getByRole('checkbox', { name: 'wait', exact: true }).click();
  expect(await page.locator('.toolbox-manager-blocks label:not(:has(img))').allTextContents()).toEqual(['wait_until']);
  const pictures = await page
    .locator('.toolbox-manager-blocks img')
    .evaluateAll((images: HTMLImageElement[]) => images.map(({ srcset }) => srcset));
  expect(new Set(pictures).size).toBe(pictures.length);
  await button(page, 'Confirm Hide').click();
  await card('anna').click();
  await secret.click({ button: 'right', position: { x: 80, y: 20 } });
  await page.locator('.blocklyMenuItem', { hasText: 'Hidden blocks' }).click();
  await card(BEN).click();
  await card(BEN).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Hidden actor' }).click();

  const saved = await save_to_local(page);
  expect(saved.hidden_toolbox).toEqual({ toolbox: ['pen'], blocks: ['wait'] });

  await switch_to(page, 'Classroom mode');
  await card(BEN).waitFor({ state: 'detached' });
  // The hidden actor was selected: its scripts have left the workspace.
  await expect.poll(() => page.locator('.blocklySvg .blocklyBlock').count()).toBe(0);
  expect(await page.getByRole('treeitem').allTextContents()).not.toContain('Pen');
  await button(page, 'Search blocks').click();
  await page.keyboard.type('wait');
  await page.locator('.blocklyFlyout').getByText('wait until').waitFor();
  expect(await page.locator('.blocklyFlyout').getByText('wait', { exact: true }).count()).toBe(0);

  await card('anna').click();
  await secret.waitFor({ state: 'attached' });
  expect(await secret.isVisible()).toBe(false);
  await expect.poll(notes_seen).toEqual(['Task']);
  await page.mouse.click(1300, 600, { button: 'right' });
  await page.locator('.blocklyMenuItem', { hasText: /Delete.* 1 / }).waitFor();
  await page.keyboard.press('Escape');
  await page.keyboard.press('ControlOrMeta+z');
  expect(await secret.isVisible()).toBe(false);
  await press_start(page);
  await expect.poll(async () => (await read_out(page)).toSorted()).toEqual(['actor', 'stack']);

  // Loading the page again is no way round.
  await page.route('**/program.tpx4', (route) => route.fulfill({ json: saved }));
  await page.goto(`${opened.services.url}/?tpx_url=program.tpx4`);
  await card('anna').click();
  await secret.waitFor({ state: 'attached' });
  expect(await secret.isVisible()).toBe(false);
  await expect.poll(notes_seen).toEqual(['Task']);
  expect(await card(BEN).count()).toBe(0);
  expect(await page.getByRole('treeitem').allTextContents()).not.toContain('Pen');
  expect(problems).toEqual([]);
});

test('what a teacher hides in a shared work goes from an open toolbox, and stays hidden after the save of a pupil', async () => {
  await using services = await start_test_services();
  const browser = await connect_browser();
  const { work_id, author, friends } = await make_team(services, sample, 1);
  const teacher = await open_as(browser, author, '');
  await switch_to(teacher, 'Configuration mode');
  await button(teacher, 'Child 1').last().click();
  await teacher.getByRole('menuitem', { name: 'My Project' }).click();
  await teacher.locator('.work-card').getByRole('button').first().click();
  const pupil = await open_as(browser, friends[0] as User, `#${work_id}`);
  await Promise.all([sees_people(teacher, 2), sees_people(pupil, 2)]);
  await switch_to(pupil, 'Classroom mode');
  await open_category(pupil, 'Control');

  await button(teacher, 'Manage').click();
  await teacher.getByRole('checkbox', { name: 'Pen' }).click();
  await button(teacher, 'Confirm Hide').click();
  const pen = pupil.getByRole('treeitem', { name: 'Pen' });
  await pen.waitFor({ state: 'detached' });
  expect(await pupil.getByRole('treeitem', { selected: true }).textContent()).toBe('Control');

  await pupil.keyboard.press('ControlOrMeta+s');
  await notice(pupil, 'Saved to the cloud');
  await pupil.reload();
  await editor_is_ready(pupil);
  expect(await pen.count()).toBe(0);
  await browser.close();
});

test('whoever asks for the modes can keep an unfinished drawing', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await paint_new_sprite(page);
  await painter_button(page, 'Pen').click();
  await drag(page, [0, 0], [60, 40]);
  const ask = () => page.evaluate(() => show_switch_mode_dialog());
  await ask();
  await button(page, 'Keep working').click();
  expect(await page.locator('.painter').count()).toBe(1);
  await ask();
  await button(page, 'Discard').click();
  await page.locator('.switch-mode-dialog').waitFor();
  expect(await page.locator('.painter').count()).toBe(0);
});

test('a class is led neither to functions that it does not see nor to an error of a hidden actor', async () => {
  const calls = ['open', 'secret', 'of Ben'].map((NAME) => [
    block('procedures_2_callnoreturn', { NAME }, `call ${NAME}`),
  ]);
  const project = JSON.parse(
    program_project({
      scene: {
        anna: [[define('open', [])], [define('secret', [])], ...calls],
        ben: [[define('of Ben', [])], [block('start_on_click'), block('incompatible_block')]],
      },
    }),
  );
  const { anna, ben } = project.theatre.actors;
  anna.block_data_json.blocks['define secret'].visible = 'translucent';
  ben.editable_in_tuition_mode = false;
  await using opened = await open_project(JSON.stringify(project));
  const { page } = opened;
  await switch_to(page, 'Classroom mode');
  await page.locator('.entity[data-entity-id=anna]').click();
  const may_find = async (name: string) => {
    await page.locator(`[data-id="call ${name}"]`).click({ button: 'right' });
    const entry = page.locator('.blocklyMenuItem', { hasText: 'Find procedure definition' });
    const is_enabled = await entry.isEnabled();
    await page.keyboard.press('Escape');
    await entry.waitFor({ state: 'detached' });
    return is_enabled;
  };
  expect([await may_find('open'), await may_find('secret'), await may_find('of Ben')]).toEqual([true, false, false]);

  await press_start(page);
  await page.getByRole('alert').getByText('Please replace this incompatible block.').waitFor();
  expect(await page.locator('[data-id="call open"]').isVisible()).toBe(true);
});

test('a class moves its actor though a hidden one lies above it, and hears of an error in a hidden script where it is', async () => {
  const failing = [block('start_on_click', {}, 'hidden'), block('incompatible_block')];
  const project = JSON.parse(
    program_project({ scene: { [BEN]: [], anna: [[block('pen_up', {}, 'shown')], failing] } }),
  );
  const { actors } = project.theatre;
  actors[BEN].editable_in_tuition_mode = false;
  Object.assign(actors.anna.block_data_json.blocks.hidden, { location: [40, 3000], visible: 'translucent' });
  await using opened = await open_project(JSON.stringify(project));
  const { page } = opened;
  await switch_to(page, 'Classroom mode');
  const { x, y } = await page_point(page, { x: 0, y: 0 });
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + 50, y, { steps: 3 });
  await page.mouse.up();
  await page.locator('.entity-selected[data-entity-id=anna]').waitFor();
  expect(Number(await x_field(page).inputValue())).toBeGreaterThan(20);

  const shown = page.locator('[data-id=shown]');
  const place = await shown.boundingBox();
  await press_start(page);
  await page.getByRole('alert').getByText('Please replace this incompatible block.').waitFor();
  expect(await shown.boundingBox()).toEqual(place);
});

test('a class finds its script in view, though a hidden one is above it', async () => {
  const project = JSON.parse(
    program_project({ scene: { anna: [[block('start_on_click')], [block('pen_up')]], ben: [] } }),
  );
  const [shown, hidden] = Object.values<BlockRecord>(project.theatre.actors.anna.block_data_json.blocks);
  Object.assign(shown ?? {}, { location: [100, 2600] });
  Object.assign(hidden ?? {}, { location: [100, 100], visible: 'translucent' });
  await using opened = await open_project(JSON.stringify(project));
  const { page } = opened;
  await page.locator('.entity[data-entity-id=ben]').click();
  await switch_to(page, 'Classroom mode');
  await page.locator('.entity[data-entity-id=anna]').click();
  const { y = 0 } = (await page.locator('.blocklyWorkspace').getByText('when game starts').boundingBox()) ?? {};
  expect(y).toBeGreaterThan(0);
  expect(y).toBeLessThan(page.viewportSize()?.height ?? 0);
});

test('a flyout that is to stay shows the first blocks that the class sees', async () => {
  const project = { ...JSON.parse(program_project({})), hidden_toolbox: { toolbox: ['events'], blocks: [] } };
  await using opened = await open_project(JSON.stringify(project), (page) =>
    remember(page, { is_flyout_auto_close: 'false' }),
  );
  const { page } = opened;
  await switch_to(page, 'Classroom mode');
  await page.locator('.blocklyFlyout').getByText('wait until').waitFor();
  expect(await page.getByRole('treeitem', { selected: true }).textContent()).toBe('Control');
});

test('only a trusted page around the editor can ask for the modes', async () => {
  const prepare = async (page: Page, services: Services) => {
    await page.context().grantPermissions(['local-network-access']);
    const serve = (url: string, body: string) =>
      page.route(url, (route) => route.fulfill({ contentType: 'text/html', body }));
    await serve('https://stranger.example/', '');
    await serve(
      'https://school.tavlon.example/',
      `<script>onmessage = () => (document.title = 'ready')</script>
      <iframe src="${services.url}/" width="1200" height="700"></iframe><iframe src="https://stranger.example/"></iframe>`,
    );
  };
  await using opened = await open_page('https://school.tavlon.example/', { prepare });
  const { page } = opened;
  await page.waitForFunction(() => document.title === 'ready');
  const [, editor, stranger] = page.frames();
  const ask = () => top?.frames[0]?.postMessage('show_switch_mode_dialog', '*');
  await editor?.locator('#mask').waitFor({ state: 'detached' });
  await editor?.evaluate(() => {
    // A frame later, a dialog would be there.
    addEventListener('message', ({ origin }) =>
      requestAnimationFrame(() => document.body.setAttribute('data-asked-by', origin)),
    );
  });
  await stranger?.evaluate(ask);
  await editor?.locator('[data-asked-by="https://stranger.example"]').waitFor();
  expect(await editor?.locator('.switch-mode-dialog').count()).toBe(0);
  await page.evaluate(ask);
  await editor?.locator('.switch-mode-dialog').waitFor();
});
