import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { start_test_services } from '../../../services/testing.ts';
import { connect_browser, notice, stop_clock } from '../../support/browser.ts';
import { button, choose_in_menu, move_actor, open_editor, save_to_local, x_field } from '../../support/editor.ts';
import { page_point, press_start } from '../../support/program.ts';
import { open_as, sees_people } from '../realtime/editors.ts';
import { make_team } from '../realtime/team.ts';
import { is_signed_in, open_signed_in } from './cloud_editor.ts';

const STORE = '/tavlon/r2/work';
const TOKENS = '/cdn/qi-niu/tokens/uploading';

type Opened = Awaited<ReturnType<typeof open_signed_in>>;
type Case = {
  /** What the user presses, and what fails. */
  when: string;
  steps(opened: Opened): Promise<unknown>;
  /** How many versions each work has in the cloud afterwards. */
  stored: number[];
  /** The notices; dialogs are waited for in the steps. */
  told: string[];
};
declare const notices: string[];

const dialog_button = (page: Page, name: string) => page.getByRole('dialog').getByRole('button', { name, exact: true });
const save = (page: Page) => button(page, 'Save').click();
const save_has_ended = (page: Page) => page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
const end_session = (page: Page) => page.context().clearCookies();

async function sign_in({ page, services, user }: Pick<Opened, 'page' | 'services' | 'user'>) {
  await page.getByRole('tab', { name: 'By SMS' }).click();
  await page.getByPlaceholder('Mobile Phone', { exact: true }).fill(user.phone_number);
  await button(page, 'Get verification code').click();
  await page.getByRole('button', { name: /code\(\d+\)/, disabled: true }).waitFor();
  await page.getByPlaceholder('Verification Code').fill(services.codes.get(user.phone_number) ?? '');
  await page.getByRole('dialog').getByRole('checkbox').check();
  await dialog_button(page, 'Sign In').click();
}

/** One after the other in the same editor. */
const cases: Case[] = [
  {
    when: 'Save; the answer for a new work gets lost, and the user tries again',
    async steps({ page }) {
      const lose_answer = async (route: Route) => {
        await route.fetch();
        await route.abort();
      };
      await page.route(`**${STORE}`, lose_answer, { times: 1 });
      await save(page);
      await dialog_button(page, 'Retry').click();
      await notice(page, 'Saved to the cloud');
    },
    stored: [1],
    told: ['Something wrong with the network. Please try later.', 'Saved to the cloud'],
  },
  {
    when: 'Save; given up while the work is being stored, and pressed again',
    async steps({ page, services }) {
      let release = () => {};
      services.set_fault(STORE, { until: new Promise<void>((done) => (release = done)) });
      let go_on = () => {};
      services.set_fault(TOKENS, { until: new Promise<void>((done) => (go_on = done)) });
      const is_stored = page.waitForRequest(`**${STORE}`);
      await save(page);
      await dialog_button(page, 'Cancel').waitFor();
      services.set_fault(TOKENS, undefined);
      go_on();
      await is_stored;
      await dialog_button(page, 'Cancel').click();
      release();
      await save_has_ended(page);
      services.set_fault(STORE, undefined);
      await Promise.all([page.waitForResponse(`**${STORE}`), save(page)]);
    },
    stored: [3],
    told: ['Saved to the cloud'],
  },
  {
    when: 'Save; the session has ended, and the user signs in',
    async steps(opened) {
      await end_session(opened.page);
      await save(opened.page);
      await Promise.all([opened.page.waitForResponse(`**${STORE}`), sign_in(opened)]);
    },
    stored: [4],
    told: ['Saved to the cloud'],
  },
  {
    when: 'Save; the upload service alone takes the user for nobody, and the user does not sign in',
    async steps({ page, services }) {
      services.set_fault(TOKENS, { status: 401 });
      await save(page);
      await page.getByPlaceholder('Password').waitFor();
      await dialog_button(page, 'Close').click();
      await page.getByRole('dialog').waitFor({ state: 'detached' });
      services.set_fault(TOKENS, undefined);
    },
    stored: [4],
    told: ['Your work is not saved yet. To keep it on this computer, choose File > Save to local.'],
  },
  {
    when: 'New project, then Save; the work cannot be stored',
    async steps({ page, services }) {
      services.set_fault(STORE, { status: 500 });
      await choose_in_menu(page, 'File', 'New Project');
      await button(page, 'New Blank Project').click();
      await dialog_button(page, 'Save').click();
      await button(page, 'Save to local').waitFor();
      await dialog_button(page, 'Cancel').click();
      services.set_fault(STORE, undefined);
      // The project is still there, with its actor.
      await page.locator('#content_entity').getByText('Velmora').waitFor();
    },
    stored: [4],
    told: ['No response from server. Please try again later.'],
  },
  {
    when: 'Ctrl+S in a field, where the user goes on typing',
    async steps({ page }) {
      const enter_fields = [
        () => page.getByRole('textbox', { name: 'x', exact: true }).click(),
        () => page.locator('#content_entity .entity-name').first().dblclick(),
        // Over the text of a block lies what catches the pointer.
        () => page.locator('.blocklyBlockCanvas .blocklySlotText').first().click({ force: true }),
      ];
      for (const enter_field of enter_fields) {
        await enter_field();
        await page.keyboard.press('Control+a');
        await page.keyboard.type('1');
        await Promise.all([page.waitForResponse(`**${STORE}`), page.keyboard.press('Control+s')]);
        await page.keyboard.type('2');
        expect(await page.evaluate(() => (document.activeElement as HTMLInputElement).value)).toBe('12');
        await page.keyboard.press('Enter');
        await save_has_ended(page);
      }
    },
    // With the save that failed before.
    stored: [8],
    told: ['Saved to the cloud'],
  },
  {
    when: 'Publish; the session has ended, and the user signs in',
    async steps(opened) {
      await end_session(opened.page);
      await button(opened.page, 'Publish').click();
      await sign_in(opened);
      await opened.page.getByRole('heading', { name: 'Post a work' }).waitFor();
      await dialog_button(opened.page, 'Close').click();
    },
    stored: [9],
    told: [],
  },
  {
    when: 'Save; the project is changed meanwhile, and Save pressed twice more',
    async steps({ page, services }) {
      let release = () => {};
      services.set_fault(STORE, { until: new Promise<void>((done) => (release = done)) });
      const is_stored = () => page.waitForRequest(`**${STORE}`);
      await Promise.all([is_stored(), save(page)]);
      await page.getByRole('textbox', { name: 'x', exact: true }).fill('88');
      for (const _ of [1, 2]) await save(page);
      release();
      await is_stored();
    },
    stored: [11],
    told: ['Saving project. Please wait for a second', 'Saved to the cloud'],
  },
  {
    when: 'Save; in a hidden window, where browsers decode no image, and timers may wait for minutes',
    async steps({ page }) {
      await page.clock.install();
      await page.clock.pauseAt(Date.now() + 1000);
      await page.evaluate(() => {
        HTMLImageElement.prototype.decode = () => new Promise(() => {});
        Object.defineProperty(document, 'hidden', { value: true });
      });
      await Promise.all([page.waitForResponse(`**${STORE}`), save(page)]);
      await page.clock.resume();
    },
    stored: [12],
    told: ['Saved to the cloud'],
  },
];

test('each save has one end, of which the user hears', async () => {
  await using opened = await open_signed_in();
  const { page, user } = opened;
  const ask = async (path: string) => (await user.request('GET', path)).json();
  for (const [index, { when, steps, stored, told }] of cases.entries()) {
    // While a notice is there, the same words again make no new one.
    await page.getByText('Saved to the cloud').first().waitFor({ state: 'detached' });
    await page.evaluate(() => void notices.splice(0));
    await page.getByRole('textbox', { name: 'x', exact: true }).fill(String(index + 1));
    await page.keyboard.press('Enter');
    await steps(opened);
    await save_has_ended(page);
    const { items } = await ask(`${STORE}/ide/list?published_status=3&version_no=1&offset=0&limit=9`);
    const works = await Promise.all(items.map(({ id }: { id: number }) => ask(`/tavlon/work/archive/${id}`)));
    const versions = works.map(({ length }) => length);
    expect(versions, when).toEqual(stored);
    // On a busy machine, a part of the editor can be slow enough to say that it loads.
    const heard = () => page.evaluate(() => [...new Set(notices)].filter((text) => text && text !== 'Loading...'));
    await expect.poll(heard, { message: when }).toEqual(told);
  }
});

test('without an account, who saves before leaving a project signs in first, or stays', async () => {
  await using opened = await open_editor();
  const { page, services } = opened;
  const save_and_leave = async () => {
    await choose_in_menu(page, 'File', 'New Project');
    await button(page, 'New Blank Project').click();
    await dialog_button(page, 'Save').click();
    await page.getByPlaceholder('Password').waitFor();
  };
  await move_actor(page, 5);
  await save_and_leave();
  await dialog_button(page, 'Close').click();
  await notice(page, 'Your work is not saved yet.');
  expect(await x_field(page).inputValue()).toBe('5');

  await save_and_leave();
  await sign_in({ page, services, user: services.add_user() });
  await notice(page, 'Saved to the cloud');
  await page.locator('#content_entity').getByText('Velmora').waitFor({ state: 'detached' });
});

test('the reminder to save goes when the project is saved to this computer', async () => {
  await using opened = await open_signed_in();
  const { page } = opened;
  await page.clock.install();
  await page.reload();
  await is_signed_in(page);
  await move_actor(page, 44);
  await page.clock.fastForward(301_000);
  const reminder = page.getByText('Remember to save.');
  await reminder.waitFor();
  await save_to_local(page);
  await reminder.waitFor({ state: 'detached' });
});

test('a save leaves the timer in the hand that moves it', async () => {
  await using opened = await open_signed_in(() => {
    const project = JSON.parse(program_project({ Scene: { Cat: [[block('get_timer')]] } }));
    return { ...project, theatre: { ...project.theatre, timer: { position: { x: 0, y: 0 }, scale: 1 } } };
  });
  const { page } = opened;
  const [from, to] = [await page_point(page, { x: 20, y: -20 }), await page_point(page, { x: 120, y: -120 })];
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  await page.mouse.move(to.x, to.y, { steps: 3 });
  await Promise.all([page.waitForResponse(`**${STORE}`), page.keyboard.press('Control+s')]);
  await page.mouse.up();
  const { position } = (await save_to_local(page)).theatre.timer;
  expect(position).toEqual({ x: expect.closeTo(100, -1), y: expect.closeTo(-100, -1) });
});

test('a game is left alone by the clock’s save, whose questions come after it, and by a slow one of the user’s', async () => {
  await using opened = await open_signed_in();
  const { page, services } = opened;
  await page.clock.install();
  await page.reload();
  await is_signed_in(page);
  const is_playing = async () => {
    await button(page, 'Stop').waitFor();
    expect(await page.getByRole('dialog').count()).toBe(0);
  };
  let go_on = () => {};
  services.set_fault(TOKENS, { until: new Promise<void>((done) => (go_on = done)) });
  await stop_clock(page);
  await save(page);
  await press_start(page);
  await button(page, 'Stop').waitFor();
  await page.clock.runFor(7000);
  await is_playing();
  await page.clock.resume();
  go_on();
  await save_has_ended(page);

  await button(page, 'Stop').click();
  await move_actor(page, 44);
  await press_start(page);
  // In another window.
  await page.context().addCookies([services.add_user().cookie]);
  await page.clock.fastForward(301_000);
  await notice(page, 'No permission to save');
  await is_playing();
  await button(page, 'Stop').click();
  await page.clock.fastForward(301_000);
  await dialog_button(page, 'Save as').waitFor();
  await dialog_button(page, 'Cancel').click();

  await press_start(page);
  await end_session(page);
  await page.clock.fastForward(301_000);
  await notice(page, 'Your work is not saved yet.');
  await is_playing();
  await button(page, 'Stop').click();
  await page.clock.fastForward(301_000);
  await dialog_button(page, 'Sign In').waitFor();
});

test('a shared project keeps the name that its author has given it last, though a save fails meanwhile', async () => {
  await using services = await start_test_services();
  await using browser = await connect_browser();
  const { work_id, author } = await make_team(services, JSON.parse(program_project({ Scene: {} })), 0);
  const page = await open_as(browser, author, `#${work_id}`);
  await sees_people(page, 1);
  const name = page.locator('#tavlon_header input');
  const rename = async (typed: string) => {
    await name.fill(typed);
    await name.press('Enter');
  };
  const stored_name = () => JSON.parse(services.received.findLast(({ path }) => path === STORE)?.text ?? '{}').name;
  const is_kept = async (typed: string) => {
    await save_has_ended(page);
    await page.reload();
    await sees_people(page, 1);
    expect(await name.inputValue()).toBe(typed);
  };

  let go_on = () => {};
  services.set_fault(STORE, { until: new Promise<void>((done) => (go_on = done)) });
  await Promise.all([page.waitForRequest(`**${STORE}`), rename('Race')]);
  await rename('Moth race');
  go_on();
  await expect.poll(stored_name).toBe('Moth race');
  await is_kept('Moth race');

  services.set_fault(STORE, { status: 500 });
  await rename('Owl race');
  await dialog_button(page, 'Retry').waitFor();
  services.set_fault(STORE, undefined);
  await dialog_button(page, 'Retry').click();
  await notice(page, 'Saved to the cloud');
  await is_kept('Owl race');
});
