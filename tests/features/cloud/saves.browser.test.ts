import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { button, choose_in_menu } from '../../support/editor.ts';
import { open_signed_in } from './cloud_editor.ts';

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

async function sign_in({ page, services, user }: Opened) {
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
    async steps({ page, services }) {
      const lose_answer = async (route: Route) => {
        await route.fetch();
        await route.abort();
      };
      await page.route(`**${STORE}`, lose_answer, { times: 1 });
      await save(page);
      await dialog_button(page, 'Retry').click();
      // The lost request, the same again, and the new version.
      await expect.poll(() => services.received.filter(({ path }) => path === STORE).length).toBe(3);
    },
    stored: [2],
    told: ['Something wrong with the network. Please try later.'],
  },
  {
    when: 'Save; given up while the work is being stored, and pressed again',
    async steps({ page, services }) {
      let release = () => {};
      services.set_fault(STORE, { until: new Promise<void>((done) => (release = done)) });
      services.set_fault(TOKENS, { delay: 4000 });
      const is_stored = page.waitForRequest(`**${STORE}`);
      await save(page);
      await dialog_button(page, 'Cancel').waitFor();
      await is_stored;
      await dialog_button(page, 'Cancel').click();
      services.set_fault(TOKENS, undefined);
      release();
      await save_has_ended(page);
      services.set_fault(STORE, undefined);
      await Promise.all([page.waitForResponse(`**${STORE}`), save(page)]);
    },
    stored: [4],
    told: ['Saved to the cloud'],
  },
  {
    when: 'Save; the session has ended, and the user signs in',
    async steps(opened) {
      await end_session(opened.page);
      await save(opened.page);
      await Promise.all([opened.page.waitForResponse(`**${STORE}`), sign_in(opened)]);
    },
    stored: [5],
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
    stored: [5],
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
    stored: [5],
    told: ['No response from server. Please try again later.'],
  },
  {
    when: 'Ctrl+S in a field',
    async steps({ page }) {
      await page.getByRole('textbox', { name: 'x', exact: true }).fill('77');
      await Promise.all([page.waitForResponse(`**${STORE}`), page.keyboard.press('Control+s')]);
    },
    stored: [6],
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
    stored: [7],
    told: [],
  },
  {
    when: 'Save as; the service fails, and the user tries again',
    async steps({ page, services }) {
      services.set_fault(STORE, { status: 503 });
      await choose_in_menu(page, 'File', 'Save as');
      await dialog_button(page, 'Retry').waitFor();
      services.set_fault(STORE, undefined);
      await Promise.all([page.waitForResponse(`**${STORE}`), dialog_button(page, 'Retry').click()]);
    },
    stored: [1, 7],
    told: ['Request was refused by unknown error. Please try again later.'],
  },
  {
    when: 'Save; another window has saved the work since',
    async steps({ page, user }) {
      const work_id = new URL(page.url()).hash.slice(1);
      await user.save_work({ work_id: Number(work_id), work_url: await user.upload('{}') });
      await Promise.all([page.waitForResponse(`**${STORE}`), save(page)]);
    },
    stored: [3, 7],
    told: [
      'This project was also saved in another window. You find what was saved there in File > Restore History Version.',
      'Saved to the cloud',
    ],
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
    stored: [5, 7],
    told: ['Saving project. Please wait for a second', 'Saved to the cloud'],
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
    const works = await Promise.all(items.map(({ id }: { id: number }) => ask(`/tavlon/work/ide/load/${id}`)));
    const versions = works.map(({ source_urls }) => source_urls.length);
    expect(versions, when).toEqual(stored);
    await expect
      .poll(() => page.evaluate(() => [...new Set(notices)].filter(Boolean)), { message: when })
      .toEqual(told);
  }
});
