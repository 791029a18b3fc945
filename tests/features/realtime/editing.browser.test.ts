import { text as read_text } from 'node:stream/consumers';
import { isDeepStrictEqual } from 'node:util';
import type { Page, Route, WebSocketRoute } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { DocBusinessType, Force } from '#coll';
import { stored_scripts } from '#runtime/testing/stored_scripts.ts';
import { block } from '#vorn/testing';
import sample from '../../../services/jumping_velmora.json';
import { start_test_services } from '../../../services/testing.ts';
import { at_rest, connect_browser, notice } from '../../support/browser.ts';
import { drag_block } from '../../support/drag_block.ts';
import { button, can_leave, move_actor, x_field } from '../../support/editor.ts';
import { page_colour, stage_colour } from '../../support/stage_colour.ts';
import { drag as draw } from '../painter/painter_page.ts';
import { tone_file } from '../sounds/audio_probe.ts';
import { join_bare } from './bare_socket.ts';
import { open_as, sees_people } from './editors.ts';
import { add_actor_file, card, choose_file, hold_network, new_image, SVG } from './hands.ts';
import { MEMBERS, make_team, type User } from './team.ts';

declare const notices: string[];

const UPLOAD_TOKENS = '/cdn/qi-niu/tokens/uploading';

/** An actor with a sound, and with a block that this editor does not know. */
async function cat_package() {
  const id = '0b6f2c1e-5d0a-4c39-9a57-3e1f7c8d2b44';
  const block_data_json = stored_scripts('cat', [block('start_on_click'), block('strange_block')]);
  const entity = { id: 'cat', name: 'Cat', styles: ['look'], block_data_json };
  const styles = { look: { name: 'Look', url: `data:image/svg+xml;base64,${btoa(SVG)}` } };
  const url = `data:audio/wav;base64,${(await tone_file(300, 1)).toString('base64')}`;
  const audio = { [id]: { id, name: 'purr', url } };
  return Buffer.from(JSON.stringify({ version: 25, theatre: { entity, styles }, variables: {}, audio }));
}

async function open_stage() {
  const services = await start_test_services();
  const browser = await connect_browser();
  return {
    services,
    browser,
    async [Symbol.asyncDispose]() {
      await browser.close();
      await services[Symbol.asyncDispose]();
    },
  };
}

const script = (page: Page) => page.locator('#workspace .blocklySvg').getByText('when game starts').first();
const holder = (page: Page) => page.locator('#workspace_user_list');
const theatre = (page: Page) => page.evaluate(() => ot_adapter.getDoc()?.theatre);
/** Both are read at different moments. */
const are_equal = (a: Page, b: Page) =>
  expect.poll(async () => isDeepStrictEqual(await theatre(a), await theatre(b))).toBe(true);
const script_x = async (page: Page) => Math.round((await script(page).boundingBox())?.x ?? 0);

/** Leaves the button down. */
async function drag_script(page: Page, by: number) {
  await at_rest(page);
  const { x = 0, y = 0 } = (await script(page).boundingBox()) ?? {};
  await page.mouse.move(x + 10, y + 8);
  await page.mouse.down();
  await page.mouse.move(x + 10 + by, y + 60, { steps: 4 });
}

/** Whether the record that a co-editor has of the actor's image leads to one. */
async function loaded_image(page: Page, name: string) {
  const { actors = {}, styles = {} } = (await theatre(page)) ?? {};
  const style_id = Object.values(actors).find((actor) => actor.name === name)?.current_style_id ?? '';
  const url = styles[style_id]?.url;
  return Boolean(url) && (await page.request.get(String(url))).ok();
}

const image = (page: Page, name: string) => card(page, name).locator('img').getAttribute('src');

async function add_costume_file(page: Page, name: string) {
  await button(page, 'Add Style').click();
  const upload = () => page.getByRole('menuitem', { name: 'Upload' }).click();
  await choose_file(page, upload, `${name}.svg`, 'image/svg+xml', new_image());
}

/** Gives the image on the new actor's card. */
async function upload_actor(page: Page, name: string) {
  await add_actor_file(page, name);
  return image(page, name);
}

/** Keeps the document of a work that is being shared from its room; `held` gives what delivers it. */
function slow_room() {
  let deliver: (() => void) | undefined;
  const prepare = (page: Page) =>
    page.routeWebSocket(/work_id=/, (socket) => {
      const server = socket.connectToServer();
      socket.onMessage((message) => {
        if (message.includes('"set_doc"')) deliver = () => server.send(message);
        else server.send(message);
      });
    });
  return { prepare, held: () => vi.waitUntil(() => deliver) };
}

test('a friend follows the link, and the two edit one work without getting in each other’s way', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const room = slow_room();
  const a = await open_as(browser, services.add_user(), '', room.prepare);
  await button(a, 'Child 1').waitFor();
  for (const name of ['Collaboration', 'Start Collaboration']) await button(a, name).click();
  // The document has left, and the room has not answered yet.
  const deliver_document = await room.held();
  expect(String(await a.evaluate('notices'))).not.toContain('Disconnected');
  const early_image = await upload_actor(a, 'Early');
  deliver_document();
  for (const name of ['Collaboration', 'Copy Link']) await button(a, name).click();
  const code = await a.getByLabel('Invite Code', { exact: true }).inputValue();
  await a.keyboard.press('Escape');
  const b = await open_as(browser, services.add_user(), `?invite_code=${code}`);
  await Promise.all([sees_people(a, 2), sees_people(b, 2)]);
  await expect.poll(() => image(b, 'Early')).toBe(early_image);
  for (const page of [a, b]) await card(page, 'Velmora_Jump_Jump').click();

  // B's lock interrupts a drag of A's, which goes back and sends nothing.
  await at_rest(a);
  const start = await script_x(a);
  await drag_script(a, -150);
  await drag_script(b, 60);
  await b.mouse.up();
  await holder(a).getByText('Child 2').waitFor();
  await a.mouse.up();
  await expect.poll(() => script_x(a)).toBe(start + 60);
  await are_equal(a, b);
  await card(b, 'Background').click();
  await holder(a).waitFor({ state: 'detached' });

  // Nor does it cut off a text that A has begun.
  await a.locator('#workspace .blocklySvg').getByText('0.2').click({ force: true });
  await card(b, 'Velmora_Jump_Jump').click();
  await drag_script(b, 20);
  await b.mouse.up();
  await holder(a).getByText('Child 2').waitFor();
  await a.keyboard.type('1.25');
  await a.keyboard.press('Enter');
  await b.locator('#workspace .blocklySvg').getByText('1.25').waitFor();
  await are_equal(a, b);
  await card(b, 'Background').click();
  await holder(a).waitFor({ state: 'detached' });

  // A can't delete what B turns to during the question, and gets no menu there.
  const right_click = () => a.locator('#workspace .blocklyMainBackground').click({ button: 'right' });
  await right_click();
  await a.getByText(/Delete \d Blocks/).click();
  await card(b, 'Velmora_Jump_Jump').click();
  await drag_script(b, 20);
  await b.mouse.up();
  await holder(a).getByText('Child 2').waitFor();
  await a.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await notice(a, 'Somebody is editing these blocks');
  await are_equal(a, b);
  await script(a).waitFor();
  await right_click();
  expect(await a.locator('.blocklyMenuItem').count()).toBe(0);
  await card(b, 'Background').click();
  await holder(a).waitFor({ state: 'detached' });
  await card(a, 'Background').locator('.coll-roadblock').waitFor();
  await drag_script(a, -90);
  await a.mouse.up();

  // Its image comes after the one of its scene has been made.
  const requests: Route[] = [];
  await b.route('**/files/*', (route) => void requests.push(route));
  const thumbnail = b.locator('.scene-image img').first();
  const renews_thumbnail = async <T>(act: () => Promise<T>) => {
    const old = await thumbnail.getAttribute('src');
    const result = await act();
    await expect.poll(() => thumbnail.getAttribute('src')).not.toBe(old);
    return result;
  };
  await renews_thumbnail(() => b.locator('.scenes-tool').first().click());
  const shown = await renews_thumbnail(() => upload_actor(a, 'Ball'));
  for (const request of requests) await request.continue();
  await b.unroute('**/files/*');
  await expect.poll(() => image(b, 'Ball')).toBe(shown);
  // The other one is in the middle.
  const ball_x = Number(await x_field(a).inputValue());
  await expect.poll(() => stage_colour(b, { x: ball_x, y: 0 })).toBe('#000');
  const { x = 0, y = 0, width = 0, height = 0 } = (await thumbnail.boundingBox()) ?? {};
  const ball_in_thumbnail = { x: x + width / 2 + (ball_x * height) / 900, y: y + height / 2 };
  await expect.poll(() => page_colour(b, ball_in_thumbnail)).toBe('#000');

  // Who only asks to delete the scene that a friend is on does not go there.
  await button(b, 'Add Scene').click();
  await a.locator('.scenes-tool').first().click();
  const second = a.locator('.scene-thumbnail').nth(1);
  await second.locator('.coll-roadblock').waitFor();
  await second.hover();
  await second.getByRole('button', { name: 'Delete' }).click();
  const warning = a.getByRole('dialog').filter({ hasText: 'A friend is working on it' });
  await warning.waitFor();
  await a.keyboard.press('Escape');
  await warning.waitFor({ state: 'detached' });
  await second.locator('.coll-roadblock').waitFor();
  await b.locator('#screen_1').click();

  // A drawing outlives the sprite for which it was made.
  await card(b, 'Ball').click();
  await card(b, 'Ball').getByRole('button', { name: 'Style' }).click();
  await button(b, 'Painter').click();
  await button(b, 'Pen').click();
  await draw(b, [-100, -50], [100, 50]);
  await card(a, 'Ball').hover();
  await card(a, 'Ball').getByRole('button', { name: 'Delete' }).click();
  await a.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await b.getByText('What you have open here is kept').waitFor();
  await button(b, 'Got it').click();
  await button(b, 'Confirm').click();
  await card(a, 'new Sprite').waitFor();
  await card(b, 'new Sprite').getByRole('button', { name: 'Style' }).click();

  for (const page of [a, b]) await page.getByRole('treeitem', { name: 'Sound' }).click();
  await a.locator('.add-sound').click();
  const ask = () => a.getByRole('menuitem', { name: 'Import' }).click();
  await choose_file(a, ask, 'beat.wav', 'audio/wav', await tone_file(400, 1));
  await button(b, 'Play: beat').waitFor();
  await b.locator('.audio-number').click();
  await a.locator('.audio-item .coll-roadblock').waitFor();
  await a.locator('.audio-number').click();
  await button(a, 'Delete: beat').click();
  await a.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await b.getByText('“Child 1” deleted what you were working on').waitFor();
  await b.getByRole('dialog').getByRole('button').last().click();

  await button(a, 'Add sprites').click();
  await choose_file(a, () => button(a, 'Upload').click(), 'Cat.tpxp4', 'application/json', await cat_package());
  await b.locator('.audio-item').getByText('00:01').waitFor();
  await card(b, 'Cat').click();
  await b.locator('#workspace').getByText('strange_block').waitFor();

  // What is typed into the name of a sprite that is gone goes nowhere else.
  await b.getByRole('textbox', { name: 'Name', exact: true }).click();
  await card(a, 'Cat').hover();
  await card(a, 'Cat').getByRole('button', { name: 'Delete' }).click();
  await a.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await warning.getByRole('button', { name: 'Delete' }).click();
  await card(b, 'Cat').waitFor({ state: 'detached' });
  await b.keyboard.type('t\n');
  await card(b, 'Background').waitFor();
  await are_equal(a, b);
});

test('changes wait for a run to stop, offline edits are not lost, and who leaves takes nothing along', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const { work_id, author, friends } = await make_team(services, sample, 1);
  const a = await open_as(browser, author, `#${work_id}`);
  await sees_people(a, 1);
  // Sharing has given its images URLs, which is no change to save.
  expect(await can_leave(a)).toBe(true);
  const b = await open_as(browser, friends[0] as User, `#${work_id}`);
  await sees_people(b, 2);
  const actor_x = async (page: Page) => Object.values((await theatre(page))?.actors ?? {})[0]?.x;

  await button(b, 'Start').click();
  await button(b, 'Stop').waitFor();
  const before = await actor_x(b);
  await move_actor(a, 11);
  // The lock is told at once, and comes after the move.
  await drag_script(a, 40);
  await a.mouse.up();
  await holder(b).waitFor({ state: 'attached' });
  expect(await actor_x(b)).toBe(before);
  await services.restart(() => notice(b, 'Disconnected from the collaboration server'));
  // The program still runs.
  await b.locator('#coll_online_users .user-avatar').nth(1).waitFor();
  expect(await actor_x(b)).toBe(before);
  await button(b, 'Stop').click();
  await expect.poll(() => x_field(b).inputValue()).toBe('11');

  await button(b, 'Add sprites').click();
  await button(b, 'Painter').click();
  await button(b, 'Eraser').waitFor();
  const is_offline = () => a.getByText('Disconnected from the collaboration server').waitFor();
  await services.restart(async () => {
    await is_offline();
    await move_actor(a, 22);
  });
  await expect.poll(() => actor_x(b)).toBe(22);
  await Promise.all([sees_people(a, 2), sees_people(b, 2)]);
  await a.locator('#mask').waitFor({ state: 'detached' });

  // Its image has no URL before the services are back, and the others have nothing else.
  await services.restart(async () => {
    await is_offline();
    await upload_actor(a, 'Ball');
  });
  await expect.poll(() => loaded_image(b, 'Ball')).toBe(true);
  await Promise.all([sees_people(a, 2), sees_people(b, 2)]);
  // The painter has stayed open while B joined again.
  await b.locator('#mask').waitFor({ state: 'detached' });
  await button(b, 'Close').click();

  const shared = await theatre(a);
  await b.evaluate(() => notices.splice(0));
  await button(b, 'Collaboration').click();
  await button(b, 'Leave').click();
  await button(b, 'Confirm').click();
  await sees_people(a, 1);
  await b.waitForURL(({ hash }) => hash === '');
  expect(await b.evaluate(() => notices.join())).not.toContain('Disconnected');
  await move_actor(b, 33);
  expect(await theatre(a)).toEqual(shared);
});

test('changes wait for a clicked script only until it has ended, and what it has done still shows', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const project = structuredClone(sample);
  const [actor] = Object.values(project.theatre.actors);
  if (!actor) throw new Error('There is no actor.');
  const script = stored_scripts(actor.id, [block('start_on_click'), block('self_go_forward', { steps: 10 })]);
  Object.assign(actor, { block_data_json: script });
  const { work_id, author, friends } = await make_team(services, project, 1);
  const a = await open_as(browser, author, `#${work_id}`);
  const b = await open_as(browser, friends[0] as User, `#${work_id}`);
  await sees_people(b, 2);
  const glow = b.locator('#workspace [filter="url(#blocklySelectedFilter)"]');
  await b.locator('#workspace').getByText('when game starts').click({ force: true });
  await glow.waitFor();
  await move_actor(a, 11);
  await expect.poll(async () => (await theatre(b))?.actors[actor.id]?.x).toBe(11);
  expect(await glow.count()).toBe(1);
});

test('a drawing outlasts a second window with its work, and the removal from it', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const { work_id, author, friends } = await make_team(services, sample, 1);
  const friend = friends[0] as User;
  const page = await open_as(browser, friend, `#${work_id}`);
  await sees_people(page, 1);
  for (const name of ['Add sprites', 'Painter', 'Pen']) await button(page, name).click();
  await draw(page, [-100, -50], [100, 50]);
  await open_as(browser, friend, `#${work_id}`);
  await button(page, 'Join').click();
  await sees_people(page, 1);
  await author.request('DELETE', `${MEMBERS}/${work_id}?coll_user_id=${friend.id}`);
  await button(page, 'OK').click();
  await page.waitForURL(({ hash }) => hash === '');
  await button(page, 'Confirm').click();
  await card(page, 'new Sprite').waitFor();
});

test('a connection that stalls loses nothing, interrupts nobody, and tells only who was overtaken', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const { work_id, author, friends } = await make_team(services, sample, 1);
  let network = { is_sending: true, is_receiving: true, cut() {} };
  const a = await open_as(browser, author, `#${work_id}`, async (page) => {
    network = await hold_network(page);
  });
  await sees_people(a, 1);
  const b = await open_as(browser, friends[0] as User, `#${work_id}`);
  await sees_people(b, 2);
  const actor = async (page: Page) => Object.values((await theatre(page))?.actors ?? {})[0];

  // It arrives, but A never hears of it; what follows stays with A until the connection is back.
  network.is_receiving = false;
  await move_actor(a, 11);
  await expect.poll(async () => (await actor(b))?.x).toBe(11);
  await a.getByRole('textbox', { name: 'y', exact: true }).fill('7');
  await a.keyboard.press('Enter');
  const seconds = a.locator('#workspace .blocklySvg').getByText('0.2');
  await seconds.click({ force: true });
  await a.keyboard.type('12');
  // A script of B's beside the one in which A types.
  await card(b, 'Velmora_Jump_Jump').click();
  await b.getByRole('treeitem', { name: 'Motion' }).click();
  await drag_block(b, 'self_go_forward');
  await card(b, 'Background').click();
  await upload_actor(b, 'Ball');
  await card(b, 'Ball').waitFor();
  network.cut();
  await notice(a, 'Disconnected from the collaboration server');
  await card(a, 'Ball').waitFor();
  await a.keyboard.type('34');
  await a.keyboard.press('Enter');
  await expect.poll(async () => JSON.stringify((await actor(b))?.block_data_json)).toContain('"1234"');
  expect(await actor(b)).toMatchObject({ x: 11, y: 7 });
  // What A takes back is A's own.
  await button(a, 'Undo').click();
  await expect.poll(async () => JSON.stringify((await actor(b))?.block_data_json)).not.toContain('"1234"');
  expect(JSON.stringify((await actor(a))?.block_data_json)).toContain('self_go_forward');

  await card(b, 'Velmora_Jump_Jump').click();
  Object.assign(network, { is_sending: false, is_receiving: false });
  for (const [page, name] of [
    [a, 'Cat'],
    [b, 'Frog'],
  ] as const) {
    await page.getByRole('textbox', { name: 'Name', exact: true }).fill(name);
    await page.keyboard.press('Enter');
    await card(page, name).waitFor();
  }
  network.cut();
  await notice(a, 'A friend changed the same thing');
  await card(a, 'Frog').waitFor();
  await sees_people(a, 2);
  await expect.poll(() => theatre(a)).toEqual(await theatre(b));

  // Its upload fails some time before the connection counts as lost.
  services.set_fault(UPLOAD_TOKENS, { drop: true });
  const has_failed = a.waitForEvent('requestfailed', (request) => request.url().includes(UPLOAD_TOKENS));
  await add_actor_file(a, 'Late');
  await has_failed;
  network.cut();
  await card(a, 'Late').waitFor();
  services.set_fault(UPLOAD_TOKENS, undefined);
  await expect.poll(() => loaded_image(b, 'Late')).toBe(true);
});

test('a call that is in the hand while a friend renames its function runs that one', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const [scene_id = '', scene] = Object.entries(sample.theatre.scenes)[0] ?? [];
  const block_data_json = stored_scripts('function', [block('procedures_2_defnoreturn', { NAME: 'jump' })]);
  const scenes = { [scene_id]: { ...scene, block_data_json } };
  const project = { ...sample, theatre: { ...sample.theatre, scenes } };
  const { work_id, author, friends } = await make_team(services, project, 1);
  let heard = '';
  const page = await open_as(browser, friends[0] as User, `#${work_id}`, (page) =>
    page.routeWebSocket(/work_id=/, (socket) => {
      socket.connectToServer().onMessage((message) => {
        socket.send(message);
        heard += message;
      });
    }),
  );
  await card(page, 'Velmora_Jump_Jump').click();
  const { socket, joined, send } = await join_bare(services.url, work_id, author.headers);
  await sees_people(page, 2);

  await page.getByRole('treeitem', { name: 'Function' }).click();
  await at_rest(page);
  await page.locator('.blocklyFlyout').getByText('jump', { exact: true }).first().hover({ force: true });
  await page.mouse.down();
  await page.mouse.move(1200, 500, { steps: 4 });
  const [definition = ''] = Object.keys(block_data_json.blocks);
  const name = ['theatre', 'scenes', scene_id, 'block_data_json', 'blocks', definition, 'fields', 'NAME'];
  const op = [[[...name, { r: 'jump', i: 'leap' }]]];
  await send('operation', { id: 'rename', revision: joined.data?.revision, op, lock: [] });
  await vi.waitUntil(() => heard.includes('leap'));
  await page.mouse.up();
  const call = async () => {
    const { actors = {} } = (await theatre(page)) ?? {};
    const blocks = Object.values(actors).flatMap((actor) => Object.values(actor.block_data_json.blocks));
    return blocks.find(({ type }) => type === 'procedures_2_callnoreturn');
  };
  await expect.poll(call).toMatchObject({ fields: { NAME: 'leap' }, disabled: null });
  socket.close();
});

test('whoever was away while the author went back to an older version is told', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const { work_id, author, friends } = await make_team(services, sample, 1);
  const friend = friends[0] as User;
  let network = { is_receiving: true, cut() {} };
  const page = await open_as(browser, friend, `#${work_id}`, async (page) => {
    network = await hold_network(page);
  });
  await sees_people(page, 1);
  await upload_actor(page, 'Ball');
  await card(page, 'Ball').waitFor();
  const { socket, heard, joined, send } = await join_bare(services.url, work_id, author.headers);
  await sees_people(page, 2);
  network.is_receiving = false;
  const older = { ...joined.data?.doc, theatre: sample.theatre };
  const business_type = DocBusinessType.RESTORE_HISTORY_VERSION;
  await send('set_doc', { doc: older, force: Force.Yes, business_type });
  network.cut();
  const told = page.getByText('The author restores the historical version');
  await told.waitFor();
  await page.keyboard.press('Enter');
  await card(page, 'Ball').waitFor({ state: 'detached' });
  await sees_people(page, 2);

  // What is on its way to a sprite that the older version lacks becomes one of its own.
  await upload_actor(page, 'Ball');
  await card(page, 'Ball').getByRole('button', { name: 'Style' }).click();
  let answer_upload = () => {};
  const until = new Promise<void>((done) => {
    answer_upload = done;
  });
  services.set_fault(UPLOAD_TOKENS, { until });
  await Promise.all([
    page.waitForRequest((request) => request.url().includes(UPLOAD_TOKENS)),
    add_costume_file(page, 'Late'),
  ]);
  await send('set_doc', { doc: older, force: Force.Yes, business_type });
  await told.waitFor();
  await Promise.all([page.waitForResponse(/putb64/), answer_upload()]);
  await page.keyboard.press('Enter');
  await card(page, 'Late').waitFor();
  // Else a copy of it would be offered first.
  await vi.waitFor(() => expect(JSON.stringify(heard)).toContain('"Late"'));

  // Another question takes the place of that one, and the project after it is not the older version's.
  await send('set_doc', { doc: older, force: Force.Yes, business_type });
  await told.waitFor();
  await author.request('DELETE', `${MEMBERS}/${work_id}?coll_user_id=${friend.id}`);
  await button(page, 'OK').click();
  await page.waitForURL(({ hash }) => hash === '');
  await upload_actor(page, 'Mine');
  socket.close();
});

test('a copy of the own changes holds these, though an older version waits to take their place', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const { work_id, author, friends } = await make_team(services, sample, 1);
  let network = { is_receiving: true, cut() {} };
  const page = await open_as(browser, friends[0] as User, `#${work_id}`, async (page) => {
    network = await hold_network(page);
  });
  await upload_actor(page, 'Ball');
  await card(page, 'Ball').click();
  const { socket, joined, send } = await join_bare(services.url, work_id, author.headers);
  await sees_people(page, 2);
  await page.getByRole('textbox', { name: 'Name', exact: true }).fill('Balloon');
  const older = { ...joined.data?.doc, theatre: sample.theatre };
  await send('set_doc', { doc: older, force: Force.Yes, business_type: DocBusinessType.RESTORE_HISTORY_VERSION });
  const told = page.getByRole('dialog').filter({ hasText: 'The author restores the historical version' });
  await told.waitFor();
  network.cut();
  const save = page.getByRole('button', { name: 'Save to local' });
  // It lies on top.
  await save.click({ trial: true });
  const asked_for: string[] = [];
  page.on('request', (request) => asked_for.push(request.url()));
  // The older version does, when it comes later.
  await told.getByRole('button').dispatchEvent('click');
  await told.waitFor({ state: 'detached' });
  expect(asked_for.filter((url) => url.includes(String(work_id)))).toEqual([]);
  const [file] = await Promise.all([page.waitForEvent('download'), save.click()]);
  expect(await read_text(await file.createReadStream())).toContain('"Balloon"');
  await card(page, 'Balloon').waitFor({ state: 'detached' });
  socket.close();
});

test('whoever is removed while away is told, and can keep what they have made meanwhile', async () => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const { work_id, author, friends } = await make_team(services, sample, 1);
  const friend = friends[0] as User;
  let is_away = false;
  let cut = () => {};
  const page = await open_as(browser, friend, `#${work_id}`, (page) =>
    page.routeWebSocket(/work_id=/, (socket) => {
      if (is_away) return void socket.close();
      const server = socket.connectToServer();
      cut = () => {
        is_away = true;
        void server.close();
        void socket.close();
      };
    }),
  );
  await sees_people(page, 1);
  cut();
  await notice(page, 'Disconnected from the collaboration server');
  await upload_actor(page, 'Ball');
  await author.request('DELETE', `${MEMBERS}/${work_id}?coll_user_id=${friend.id}`);
  is_away = false;
  const [download] = await Promise.all([page.waitForEvent('download'), button(page, 'Save to local').click()]);
  const kept = JSON.parse(await read_text(await download.createReadStream()));
  expect(Object.values(kept.theatre.actors)).toContainEqual(expect.objectContaining({ name: 'Ball' }));
  await page.getByText('You were removed from the collaboration').waitFor();
});

test.each([
  ['answers nobody', () => {}, 'Cancel', 'Blank project'],
  ['lets nobody in', (socket: WebSocketRoute) => socket.close(), 'Default project', 'New project'],
])('whoever joins a work whose room %s can go on without', async (_, answer, choice, name) => {
  await using stage = await open_stage();
  const { services, browser } = stage;
  const { work_id, friends } = await make_team(services, sample, 1);
  const page = await open_as(browser, friends[0] as User, `#${work_id}`, async (page) => {
    await page.routeWebSocket(/work_id=/, answer);
    void button(page, choice).click();
  });
  await expect.poll(() => page.evaluate(() => ot_adapter.getDoc()?.project_name)).toBe(name);
});
