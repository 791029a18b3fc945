import { text as read_text } from 'node:stream/consumers';
import type { Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { record_defaults } from '#coll';
import sample from '../../../services/jumping_velmora.json';
import { start_test_services } from '../../../services/testing.ts';
import { connect_browser, notice } from '../../support/browser.ts';
import { button, choose_in_menu, move_actor, x_field } from '../../support/editor.ts';
import { open_as, sees_people } from './editors.ts';
import { add_actor_file, card, hold_network } from './hands.ts';
import { make_team, type User } from './team.ts';

const UPLOAD_TOKENS = '/cdn/qi-niu/tokens/uploading';

async function open_stage(collaborators: number, project: object = sample) {
  const services = await start_test_services();
  const browser = await connect_browser();
  const team = await make_team(services, project, collaborators);
  return {
    ...team,
    services,
    friend: team.friends[0] as User,
    open: (user: User, prepare?: (page: Page) => Promise<unknown>) =>
      open_as(browser, user, `#${team.work_id}`, prepare),
    async [Symbol.asyncDispose]() {
      await browser.close();
      await services[Symbol.asyncDispose]();
    },
  };
}

test.each([
  [
    'gives way to another one',
    async (page: Page, open: () => Promise<Page>) => {
      await sees_people(await open(), 1);
      await page.getByText('Join this collaboration again?').waitFor();
      await button(page, 'Cancel').click();
    },
  ],
  [
    'leaves the work',
    async (page: Page) => {
      for (const name of ['Collaboration', 'Leave', 'Confirm']) await button(page, name).click();
    },
  ],
])('a window that %s offers what it has not sent', async (_, give_up) => {
  await using stage = await open_stage(1);
  let network = { is_sending: true };
  const first = await stage.open(stage.friend, async (page) => {
    network = await hold_network(page);
  });
  await sees_people(first, 1);
  network.is_sending = false;
  await move_actor(first, 44);
  await give_up(first, () => stage.open(stage.friend));
  const [file] = await Promise.all([first.waitForEvent('download'), button(first, 'Save to local').click()]);
  expect(Object.values(JSON.parse(await read_text(await file.createReadStream())).theatre.actors)).toMatchObject([
    { x: 44 },
  ]);
  await first.waitForURL(({ hash }) => hash === '');
});

test('whoever cannot leave, as the services are away, goes on with the others', async () => {
  await using stage = await open_stage(1);
  const a = await stage.open(stage.author);
  const b = await stage.open(stage.friend);
  await sees_people(b, 2);
  for (const name of ['Collaboration', 'Leave']) await button(b, name).click();
  await stage.services.restart(async () => {
    await button(b, 'Confirm').click();
    await notice(b, 'Failed to leave the collaboration');
  });
  await sees_people(b, 2);
  await move_actor(b, 44);
  await expect.poll(() => x_field(a).inputValue()).toBe('44');
});

test('whoever connects again while leaving is slow, and then fails, can still do so later', async () => {
  await using stage = await open_stage(1);
  const b = await stage.open(stage.friend);
  await sees_people(b, 1);
  let fail = () => {};
  await b.route(/leave-coll-himself/, (route) => {
    fail = () => void route.abort();
  });
  for (const name of ['Collaboration', 'Leave', 'Confirm']) await button(b, name).click();
  await stage.services.restart(async () => {
    for (const name of ['Collaboration', 'Reconnect', 'Edit offline']) await button(b, name).click();
  });
  fail();
  await notice(b, 'Failed to leave the collaboration');
  for (const name of ['Collaboration', 'Reconnect']) await button(b, name).click();
  await sees_people(b, 1);
});

test('a window whose line was hanging gives way to the one in which the user has gone on', async () => {
  await using stage = await open_stage(1);
  let network: Awaited<ReturnType<typeof hold_network>> | undefined;
  const first = await stage.open(stage.friend, async (page) => {
    network = await hold_network(page);
  });
  await sees_people(first, 1);
  Object.assign(network ?? {}, { is_sending: false, is_receiving: false });
  await move_actor(first, 44);
  const second = await stage.open(stage.friend);
  await sees_people(second, 1);
  network?.cut();
  await first.getByText('Join this collaboration again?').waitFor();
  await move_actor(second, 55);
  const author = await stage.open(stage.author);
  await sees_people(author, 2);
  expect(await x_field(author).inputValue()).toBe('55');
  await button(first, 'Join').click();
  await second.getByText('Join this collaboration again?').waitFor();
  await sees_people(first, 2);
});

test.each([
  [
    'a press',
    async (page: Page) => {
      for (const name of ['Collaboration', 'Reconnect']) await button(page, name).click();
    },
  ],
  [
    'a save',
    async (page: Page) => {
      await page.keyboard.press('Control+s');
      await notice(page, 'Saved to the cloud');
    },
  ],
])('what was edited offline, after an upload that has failed, reaches the others with %s', async (_, come_back) => {
  await using stage = await open_stage(1);
  const { services } = stage;
  const a = await stage.open(stage.author);
  const b = await stage.open(stage.friend);
  await sees_people(a, 2);
  await services.restart(async () => {
    await notice(a, 'Disconnected from the collaboration server');
    await add_actor_file(a, 'Ball');
    await card(a, 'Ball').waitFor();
    services.set_fault(UPLOAD_TOKENS, { drop: true });
  });
  await button(a, 'Edit offline').click();
  await move_actor(a, 44);
  services.set_fault(UPLOAD_TOKENS, undefined);
  await come_back(a);
  await card(b, 'Ball').waitFor();
  await sees_people(a, 2);
});

test('what is saved while the connection hangs reaches the others, though the user goes on with something else', async () => {
  await using stage = await open_stage(1);
  let network = { is_sending: true };
  const a = await stage.open(stage.author, async (page) => {
    network = await hold_network(page);
  });
  const b = await stage.open(stage.friend);
  await sees_people(a, 2);
  await card(b, 'Velmora_Jump_Jump').click();
  network.is_sending = false;
  await move_actor(a, 44);
  await a.keyboard.press('Control+s');
  await notice(a, 'Saved to the cloud');
  await choose_in_menu(a, 'File', 'New Project');
  await a.getByText('New Blank Project').click();
  await a.waitForURL(({ hash }) => hash === '');
  await expect.poll(() => x_field(b).inputValue()).toBe('44');
});

test('a friend who has only opened the saved copy is asked nothing when another one shares it first', async () => {
  await using stage = await open_stage(1);
  const { services } = stage;
  let go_on = () => {};
  const until = new Promise<void>((resolve) => {
    go_on = resolve;
  });
  services.set_fault(UPLOAD_TOKENS, { until });
  const friend = await stage.open(stage.friend);
  await vi.waitUntil(() => services.received.some(({ path }) => path === UPLOAD_TOKENS));
  services.set_fault(UPLOAD_TOKENS, undefined);
  await sees_people(await stage.open(stage.author), 2);
  await sees_people(friend, 2);
  go_on();
});

test('two who fill one list both keep what they wrote, and costumes are free once a friend has left them', async () => {
  const list = { ...record_defaults.variable(), id: 'names', name: 'Names', type: 'list', value: ['Ann'] };
  await using stage = await open_stage(1, { ...sample, variables: { names: list }, variable_order: ['names'] });
  const a = await stage.open(stage.author);
  const b = await stage.open(stage.friend);
  await sees_people(a, 2);
  for (const [page, name] of [
    [a, 'Bea'],
    [b, 'Cem'],
  ] as const) {
    await page.getByRole('treeitem', { name: 'List' }).click();
    await button(page, 'Value of List: Names').click();
    await button(page, 'Count + 1').click();
    await page.keyboard.type(name);
  }
  const names = (page: Page) => page.evaluate(() => ot_adapter.getDoc()?.variables.names?.value);
  const answer = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name }).click();
  await answer(a, 'Save');
  await expect.poll(() => names(b)).toEqual(['Ann', 'Bea']);
  await answer(b, 'Save');
  await expect.poll(() => names(a)).toEqual(['Ann', 'Bea', 'Cem']);

  await button(a, 'Value of List: Names').click();
  await button(a, 'Count + 1').click();
  await a.keyboard.type('Dan');
  await button(b, 'Value of List: Names').hover();
  await button(b, 'Delete: Names').click();
  await answer(b, 'Delete');
  await expect.poll(() => names(a)).toBeUndefined();
  await answer(a, 'Save');
  await expect.poll(() => names(b)).toEqual(['Ann', 'Bea', 'Cem', 'Dan']);

  const costumes = (page: Page) => card(page, 'Velmora_Jump_Jump').getByRole('button', { name: 'Style' });
  for (const page of [a, b]) await card(page, 'Velmora_Jump_Jump').click();
  await costumes(a).click();
  await a.locator('.style-panel.open').waitFor();
  await costumes(b).click();
  const block = b.locator('.style-panel .coll-roadblock');
  await block.waitFor();
  await card(a, 'Background').click();
  await block.waitFor({ state: 'detached' });
});

test('whoever the editor could not recognise when it started is known once the line is better', async () => {
  await using stage = await open_stage(0);
  const { services } = stage;
  services.set_fault('/web/users/details', { drop: true });
  const page = await stage.open(stage.author);
  await services.restart(async () => services.set_fault('/web/users/details', undefined));
  await sees_people(page, 1);
});
