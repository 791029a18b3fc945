// One work goes through all the features that a class uses in a day: what breaks between them shows here.

import { text as read_text } from 'node:stream/consumers';
import type { Browser, Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { test_player } from '../services/cloud_variables/test_player.ts';
import { test_user } from '../services/test_user.ts';
import type { User } from './features/cloud/cloud_editor.ts';
import { expect_work, player } from './features/learning/learner.ts';
import { add_midi, open_midi_panel, piano_roll } from './features/midi/midi_project.ts';
import { confirm, drag, paint_new_sprite, painter_button } from './features/painter/painter_page.ts';
import { open_as, sees_people } from './features/realtime/editors.ts';
import { hear, install_audio_probe, MICROPHONE_PITCH } from './features/sounds/audio_probe.ts';
import { notice, open_page, remember, type Services } from './support/browser.ts';
import { drag_block } from './support/drag_block.ts';
import { button, choose_in_menu, editor_is_ready, x_field } from './support/editor.ts';
import { stage_colour } from './support/stage_colour.ts';

const PHONE = '13812345678';
const NICKNAME = 'Pink Cat';
const INK = '#88f';
/** The note A4, as the probe rounds it. */
const NOTE_PITCH = 450;

const open_category = (page: Page, name: string) => page.getByRole('treeitem', { name }).click();
const select_actor = (page: Page, name: string) =>
  page
    .locator('.entity')
    .filter({ has: button(page, name) })
    .click();
const middle_colour = (page: Page) => stage_colour(page, { x: 0, y: 0 });

async function leave_tutorial(page: Page) {
  await button(page, 'Start Creating').click();
  await expect_work(page, 'My First Program');
  await player(page).getByRole('button', { name: 'Close' }).click();
  await button(page, 'OK').click();
}

async function add_library_actor(page: Page) {
  await button(page, 'Add sprites').click();
  await button(page, 'Material').click();
  await button(page, 'Robot').click();
  await button(page, 'Confirm(1)').click();
  await page.locator('.entity', { hasText: 'Robot' }).waitFor();
}

/** A stroke across the middle of the stage. */
async function paint_actor(page: Page) {
  await paint_new_sprite(page);
  await painter_button(page, 'Pen').click();
  await drag(page, [-100, 0], [100, 0]);
  await confirm(page);
}

/** Gives the new user as the services know it. */
async function sign_up(page: Page, services: Services) {
  const dialog = page.getByRole('dialog');
  const field = (name: string) => dialog.getByPlaceholder(name, { exact: true });
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
  await button(page, 'Login').click();
  await press('Sign Up');
  await field('Mobile Phone').fill(PHONE);
  await press('Get verification code');
  await field('Verification Code').fill(await vi.waitUntil(() => services.codes.get(PHONE)));
  await field('Password(6-20 characters)').fill('first1');
  await dialog.getByRole('checkbox').check();
  await press('Sign Up');
  await button(page, NICKNAME).waitFor();
  const cookies = await page.context().cookies();
  const user = test_user(services.url, cookies.map(({ name, value }) => `${name}=${value}`).join('; '));
  // The community agreement, which comes before publishing.
  await user.request('POST', '/orlin/v3/user/level/signature');
  return user;
}

async function switch_on_physics_cloud_and_music(page: Page) {
  await button(page, 'Blocks Lab').click();
  for (const name of [/^Physics/, /^Cloud Variable/, /^MIDI/]) await page.getByRole('checkbox', { name }).click();
  await button(page, 'Confirm (3)').click();
  for (const name of ['Physics', 'Cloud Variable', 'MIDI']) await page.getByRole('treeitem', { name }).waitFor();
}

async function record_sound(page: Page) {
  const dialog = page.getByRole('dialog', { name: 'Recorder' });
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
  await open_category(page, 'Sound');
  await page.locator('.add-sound').click();
  await page.getByRole('menuitem', { name: 'Record' }).click();
  await press('Start');
  await dialog
    .getByRole('timer')
    .filter({ hasNotText: /00:0[01]/ })
    .waitFor();
  await press('Stop');
  await press('Save');
  await dialog.waitFor({ state: 'detached' });
}

async function compose_piece(page: Page) {
  await open_midi_panel(page);
  await add_midi(page, 'Create');
  await (await piano_roll(page)).drag([20, 323], [300, 323]);
  await button(page, 'Add').click();
  await page.locator('#canvas').waitFor({ state: 'detached' });
}

/** Cloud data belongs to a work in the cloud, so this is the first save. */
async function add_cloud_score(page: Page) {
  await open_category(page, 'Cloud Variable');
  await page.locator('.cloud-panel:visible header').getByText('Cloud Variable').click();
  await page.getByPlaceholder('Enter the name of cloud variable').fill('score');
  await button(page, 'Ok').click();
  await page.locator('.cloud-panel').getByText('score').waitFor({ state: 'attached' });
}

async function build_script(page: Page) {
  for (const [category, type, place] of [
    ['Events', 'start_on_click', undefined],
    ['Physics', 'physics2_set_gravity', { below: 'start_on_click' }],
    ['Cloud Variable', 'change_cloud_variable', { below: 'physics2_set_gravity' }],
    ['Control', 'repeat_forever', { below: 'change_cloud_variable' }],
    ['Sound', 'play_audio_and_wait_2', { inside: 'repeat_forever' }],
    ['MIDI', 'play_midimusic_till_end', { below: 'play_audio_and_wait_2' }],
  ] as const) {
    await open_category(page, category);
    await drag_block(page, type, place);
  }
}

async function save_to_cloud(page: Page) {
  const idle_button = page.locator('#tv4-save-btn[aria-busy=false]');
  await idle_button.waitFor();
  await Promise.all([page.waitForResponse('**/tavlon/r2/work'), idle_button.click()]);
  await idle_button.waitFor();
}

/** The stroke falls, the recording and the piece take turns, and the service counts the run. */
async function play(page: Page, user: Pick<User, 'headers'>, score: number) {
  const { origin, hash } = new URL(page.url());
  await expect.poll(() => middle_colour(page)).toBe(INK);
  await button(page, 'Start').click();
  await hear(page, MICROPHONE_PITCH);
  await hear(page, NOTE_PITCH);
  await expect.poll(() => middle_colour(page)).not.toBe(INK);
  using onlooker = await test_player(origin, user, Number(hash.slice(1)));
  await expect.poll(async () => Object.values(await onlooker.values())).toEqual([score]);
  await button(page, 'Stop').click();
}

async function let_friend_move_robot(page: Page, friend: User) {
  for (const name of ['Collaboration', 'Start Collaboration', 'Copy Link']) await button(page, name).click();
  const code = await page.getByLabel('Invite Code', { exact: true }).inputValue();
  await page.keyboard.press('Escape');
  const other = await open_as(page.context().browser() as Browser, friend, `?invite_code=${code}`);
  await sees_people(other, 2);
  await select_actor(other, 'Robot');
  await x_field(other).fill('222');
  await other.keyboard.press('Enter');
  await expect_robot_moved(page);
  await other.context().close();
}

async function expect_robot_moved(page: Page) {
  await select_actor(page, 'Robot');
  await expect.poll(() => x_field(page).inputValue()).toBe('222');
}

async function publish(page: Page) {
  await button(page, 'Publish').click();
  await page.getByRole('dialog').getByLabel('Project Name').last().fill('Falling stick');
  const [community] = await Promise.all([page.waitForEvent('popup'), button(page, 'Confirm').click()]);
  await community.close();
  await notice(page, 'Release project success');
}

async function save_file(page: Page) {
  const [file] = await Promise.all([page.waitForEvent('download'), choose_in_menu(page, 'File', 'Save to local')]);
  return read_text(await file.createReadStream());
}

async function open_file(page: Page, text: string) {
  const chooser = page.waitForEvent('filechooser');
  await choose_in_menu(page, 'File', 'Open Local File');
  await (await chooser).setFiles({
    name: 'Falling stick.tpx4',
    mimeType: 'application/json',
    buffer: Buffer.from(text),
  });
  await page.waitForURL(({ hash }) => hash === '');
  await editor_is_ready(page);
}

test('a school day, from the first visit to a published game and its file', async () => {
  await using opened = await open_page('', {
    viewport: { width: 1440, height: 900 },
    async prepare(page, services) {
      services.allow_first_visit();
      await remember(page, { language: 'en', has_visited_midi_guide: 'true' });
      await page.addInitScript(install_audio_probe, MICROPHONE_PITCH);
    },
  });
  const { page, services, problems } = opened;

  await leave_tutorial(page);
  await add_library_actor(page);
  await paint_actor(page);
  const author = await sign_up(page, services);
  await switch_on_physics_cloud_and_music(page);
  await record_sound(page);
  await compose_piece(page);
  await add_cloud_score(page);
  await build_script(page);
  await save_to_cloud(page);
  await play(page, author, 1);

  await let_friend_move_robot(page, services.add_user());
  await publish(page);

  const work_url = page.url();
  await page.goto(`${services.url}/third_party_licenses.txt`);
  await services.restart();
  await page.goto(work_url);
  await editor_is_ready(page);
  await sees_people(page, 1);
  await expect_work(page, 'Falling stick');
  await button(page, 'Update').waitFor();
  await expect_robot_moved(page);
  await play(page, author, 2);

  const file = await save_file(page);
  const { theatre, audio }: ProjectDocument = JSON.parse(file);
  for (const { url } of [...Object.values(theatre.styles), ...Object.values(audio)]) expect(url).toMatch(/^data:/);
  await open_file(page, file);
  const second_file = await save_file(page);
  // As records first, which shows where they differ.
  expect(JSON.parse(second_file)).toEqual(JSON.parse(file));
  expect(second_file === file).toBe(true);
  expect(problems).toEqual([]);
});
