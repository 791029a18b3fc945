import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { notice } from '../../support/browser.ts';
import { button, choose_in_menu } from '../../support/editor.ts';
import { open_signed_in } from './cloud_editor.ts';

const STORE = '/tavlon/r2/work';
const TOKENS = '/cdn/qi-niu/tokens/uploading';

type Opened = Awaited<ReturnType<typeof open_signed_in>>;
type Case = [what: string, steps: (opened: Opened) => Promise<unknown>, stored: number[]];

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

/** One after the other in the same editor. `stored`: how many versions each work has in the cloud afterwards. */
const cases: Case[] = [
  [
    'Save; given up while the work is being stored, and pressed again',
    async ({ page, services }) => {
      let release = () => {};
      services.set_fault(STORE, { until: new Promise<void>((done) => (release = done)) });
      services.set_fault(TOKENS, { delay: 3500 });
      await save(page);
      await dialog_button(page, 'Cancel').waitFor();
      await page.waitForRequest(`**${STORE}`);
      await dialog_button(page, 'Cancel').click();
      services.set_fault(TOKENS, undefined);
      release();
      await save_has_ended(page);
      services.set_fault(STORE, undefined);
      await Promise.all([page.waitForResponse(`**${STORE}`), save(page)]);
    },
    [2],
  ],
  [
    'Save; the session has ended, and the user signs in',
    async (opened) => {
      await end_session(opened.page);
      await save(opened.page);
      await Promise.all([opened.page.waitForResponse(`**${STORE}`), sign_in(opened)]);
    },
    [3],
  ],
  [
    'Save; the upload service alone takes the user for nobody, and the user does not sign in',
    async ({ page, services }) => {
      services.set_fault(TOKENS, { status: 401 });
      await save(page);
      await page.getByPlaceholder('Password').waitFor();
      await dialog_button(page, 'Close').click();
      await page.getByRole('dialog').waitFor({ state: 'detached' });
      services.set_fault(TOKENS, undefined);
    },
    [3],
  ],
  [
    'New project, then Save; the work cannot be stored',
    async ({ page, services }) => {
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
    [3],
  ],
  [
    'Publish; the session has ended, and the user signs in',
    async (opened) => {
      await end_session(opened.page);
      await button(opened.page, 'Publish').click();
      await sign_in(opened);
      await opened.page.getByRole('heading', { name: 'Post a work' }).waitFor();
      await dialog_button(opened.page, 'Close').click();
    },
    [4],
  ],
];

test('each save has one end, of which the user hears', async () => {
  await using opened = await open_signed_in();
  const { page, user } = opened;
  const ask = async (path: string) => (await user.request('GET', path)).json();
  for (const [index, [what, steps, stored]] of cases.entries()) {
    await page.getByRole('textbox', { name: 'x', exact: true }).fill(String(index + 1));
    await page.keyboard.press('Enter');
    await steps(opened);
    await save_has_ended(page);
    const { items } = await ask(`${STORE}/ide/list?published_status=3&version_no=1&offset=0&limit=9`);
    const works = await Promise.all(items.map(({ id }: { id: number }) => ask(`/tavlon/work/ide/load/${id}`)));
    expect(
      works.map(({ source_urls }) => source_urls.length),
      what,
    ).toEqual(stored);
  }
  await notice(page, 'Saved to the cloud');
  expect(await page.evaluate(() => (window as unknown as { notices: string[] }).notices.join())).not.toContain(
    'preview',
  );
});
