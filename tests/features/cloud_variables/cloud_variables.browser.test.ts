import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block, type TestBlock, text } from '#vorn/testing';
import { test_player } from '../../../services/cloud_variables/test_player.ts';
import { notice } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';
import { open_signed_in } from '../cloud/cloud_editor.ts';

const TYPES = { total: 'public', best: 'private', names: 'public_list' };

function project_with(...script: TestBlock[]) {
  const records = Object.entries(TYPES).map(([id, type]) => {
    return [id, { id, cvid: id, name: id, type, position: { x: 0, y: 0 }, scale: 1, visible: false }];
  });
  const project = JSON.parse(program_project({ Scene: { Square: [[block('start_on_click'), ...script]] } }));
  return { ...project, cloud_variables: Object.fromEntries(records) };
}

const get = (VAR: string) => block('cloud_variables_get', { VAR });
const increase = block('change_cloud_variable', { valname: 'total', method: 'increase', n: 1 });
const append = (name: string) => block('cloud_lists_append', { VAR: 'names', POS: 'last', VALUE: text(name) });
const last_name = block('cloud_lists_get_value', { VAR: 'names', TYPE: 'last' });
const wait_for = (VALUE: TestBlock) =>
  block('wait_until', { condition: block('cloud_lists_is_exist', { VAR: 'names', VALUE }) });

async function save(page: Page) {
  await page.locator('#tv4-save-btn').click();
  await notice(page, 'aved');
  return Number(new URL(page.url()).hash.slice(1));
}

test('two players share a variable and a list, and meet in the ranking, also after the socket was cut', async () => {
  await using opened = await open_signed_in(() =>
    project_with(
      note_out(get('total')),
      note_out(get('best')),
      ...[increase, increase, increase],
      block('cloud_variables_set', { VAR: 'best', VALUE: 5 }),
      append('Al'),
      wait_for(text('Bo')),
      note_out(get('total')),
      block('show_ranking', { VAR: 'best' }),
    ),
  );
  const { page, services, user } = opened;
  const work_id = await save(page);
  await user.publish_work(work_id);
  using guest = await test_player(services.url, services.add_user(), work_id);
  await guest.ask('update_vars', [{ cvid: 'total', action: 'set', value: 10 }]);
  await guest.ask('update_private_vars', [{ cvid: 'best', value: 8 }]);

  const heard = Promise.all([guest.next('update_vars_done'), guest.next('update_lists_done')]);
  await press_start(page);
  expect(await heard).toEqual([[{ cvid: 'total', value: 13 }], { names: [{ action: 'append', value: 'Al' }] }]);
  await guest.ask('update_vars', [{ cvid: 'total', action: 'inc', value: 100 }]);
  await guest.ask('update_lists', { names: [{ action: 'append', value: 'Bo' }] });
  const rows = page.getByRole('region', { name: 'Ranking' }).getByRole('listitem');
  await expect.poll(() => rows.allTextContents()).toEqual(['1Child 28', '2Child 15']);
  await page.getByRole('region', { name: 'Ranking' }).getByRole('button').click();
  expect(await read_out(page)).toEqual(['10', '0', '113']);

  // Private values leave last, and one that is under way when the socket is cut is lost.
  await expect.poll(() => guest.ask('list_ranking', { cvid: 'best', limit: 2 })).toContain('Child 1');

  const banner = page.getByText('Failed to sync cloud data');
  await services.restart(() => banner.waitFor());
  // The program starts again, with the stored values.
  await rows.first().waitFor();
  await banner.waitFor({ state: 'hidden' });
  await page.getByRole('region', { name: 'Ranking' }).getByRole('button').click();
  expect(await read_out(page)).toEqual(['113', '5', '116']);
});

test('a reload loses nothing that the program has just changed', async () => {
  const set_best = block('cloud_variables_set', { VAR: 'best', VALUE: 5 });
  await using opened = await open_signed_in(() => project_with(increase, set_best, append('Al')));
  const { page, services, user } = opened;
  using same_user = await test_player(services.url, user, await save(page));
  await Promise.all([same_user.next('update_vars_done'), press_start(page)]);
  await page.reload();
  await expect.poll(() => same_user.values()).toEqual({ total: 1, best: 5, names: ['Al'] });
});

test('signed out, the program runs with local values and says so', async () => {
  const script = [increase, append('Al'), note_out(get('total')), note_out(last_name)];
  await using opened = await open_project(JSON.stringify(project_with(...script)));
  const { page } = opened;
  await press_start(page);
  await notice(page, 'You are not signed in, cloud data will run locally.');
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => read_out(page)).toEqual(['1', 'Al']);
});

test('a new variable saves its work first; the manager counts its players and clears them', async () => {
  await using opened = await open_signed_in(() => project_with(increase));
  const { page, services, user, problems } = opened;
  await page.getByRole('treeitem').getByText('Cloud Variable').click();
  const type_name = async (name: string) => {
    await page.locator('.cloud-panel:visible header').getByText('Cloud Variable').click();
    await page.getByPlaceholder('Enter the name of cloud variable').fill(name);
  };
  const add = async (name: string) => {
    await type_name(name);
    await page.getByRole('radio', { name: 'Private CV' }).click();
    await button(page, 'Ok').click();
  };
  await add('level');
  await page.locator('.cloud-panel').getByText('level').waitFor({ state: 'attached' });
  // The variable is saved, too: as another version of the same work.
  const id = new URL(page.url()).hash.slice(1);
  const read = async (path: string) => (await user.request('GET', `/tavlon/${path}`)).json();
  await expect.poll(async () => (await read(`work/ide/load/${id}`)).source_urls.length).toBe(2);
  const { total } = await read('r2/work/ide/list?published_status=3&version_no=1&offset=0&limit=9');
  expect(total).toBe(1);

  await type_name('twin');
  await page.evaluate(() => {
    const theirs = { id: 'theirs', type: 'any', is_global: true, name: 'twin', value: 0, visible: false };
    ot_adapter.applyOpFromServer([['variables', theirs.id, { i: theirs }]], '7');
  });
  await button(page, 'Ok').click();
  await page.getByText('That name is already in use').waitFor();
  await button(page, 'Cancel').click();

  // Given up while the service is making it.
  const CREATE = '/tavlon/cv/tv4/variables';
  let release = () => {};
  services.set_fault(CREATE, { until: new Promise<void>((done) => (release = done)) });
  await Promise.all([page.waitForRequest(`**${CREATE}`), add('unwanted')]);
  await button(page, 'Cancel').click();
  await Promise.all([page.waitForResponse(`**${CREATE}/delete`), release()]);

  using player = await test_player(services.url, user, Number(new URL(page.url()).hash.slice(1)));
  expect(Object.keys(await player.values())).toHaveLength(4);
  await player.ask('update_private_vars', [{ cvid: 'best', value: 8 }]);
  await page.locator('.cloud-panel:visible').getByRole('button', { name: 'Cloud Server' }).click();
  // 1 public variable, 2 private ones with 1 player, and a list of 200.
  await page.getByText('205/3000').waitFor();
  await page.locator('.cloud-work').getByRole('button').click();
  await page
    .getByRole('dialog')
    .last()
    .getByRole('button', { name: /^Clear/ })
    .click();
  await page.getByText('203/3000').waitFor();
  expect(await player.values()).toMatchObject({ best: 0 });

  await page.keyboard.press('Escape');
  const remove = async (name: string) => {
    await page.locator('.cloud-name', { hasText: name }).hover();
    await button(page, `Delete: ${name}`).click();
  };
  await remove('total');
  await page.getByRole('dialog', { name: 'Delete “total”?' }).getByRole('button', { name: 'Cancel' }).click();
  await remove('level');
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(async () => Object.keys(await player.values()).sort()).toEqual(['best', 'names', 'total']);
  expect(problems).toEqual([]);
});

test('when their package cannot be loaded, the rest of the program runs', async () => {
  const without_package = (page: Page) => page.route('**/cloud_run-*.js', (route) => route.abort());
  await using opened = await open_project(JSON.stringify(project_with(note_out(text('on')))), without_package);
  const { page } = opened;
  await press_start(page);
  await expect.poll(() => read_out(page)).toEqual(['on']);
});

test('a program that ends at once can start again, and joins the service anew each time', async () => {
  await using opened = await open_signed_in(() => project_with(block('terminate')));
  const { page } = opened;
  await save(page);
  for (let run = 0; run < 3; run++) {
    // It may be closed before a wait for that could begin.
    const has_left = new Promise((done) =>
      page.on('websocket', (socket) => socket.url().includes('cloudstorage') && socket.on('close', done)),
    );
    await press_start(page);
    await has_left;
    await button(page, 'Start').waitFor();
  }

  // Only the service knows that the session has ended.
  await page.context().clearCookies();
  await press_start(page);
  await notice(page, 'You are not signed in, cloud data will run locally.');
  await page.getByPlaceholder('Password').waitFor();
});
