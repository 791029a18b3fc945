import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import sample from '../../../services/jumping_velmora.json';
import { notice, type Services } from '../../support/browser.ts';
import { button, choose_in_menu, editor_is_ready, move_actor, x_field } from '../../support/editor.ts';
import { open_signed_in, type User } from './cloud_editor.ts';

const SVG = '<svg xmlns="http://www.w3.org/2000/svg" width="90" height="90"><circle cx="45" cy="45" r="40"/></svg>';
const SAVE_WORK = '/tavlon/r2/work';
const work_id = (page: Page) => new URL(page.url()).hash.slice(1);
const save_has_ended = (page: Page) => page.locator('#tv4-save-btn[aria-busy=false]').waitFor();

async function save(page: Page, start = () => button(page, 'Save').click()) {
  await Promise.all([page.waitForResponse(`**${SAVE_WORK}`), start()]);
  await save_has_ended(page);
}

/** The newest first. */
async function saved_documents(user: User, id: string): Promise<ProjectDocument[]> {
  const { source_urls } = await (await user.request('GET', `/tavlon/work/ide/load/${id}`)).json();
  return Promise.all(source_urls.map(async (url: string) => (await fetch(url)).json()));
}
const saved_places = async (user: User, id: string) =>
  (await saved_documents(user, id)).map(({ theatre }) => Object.values(theatre.actors)[0]?.x);

/** Its images name files of that computer's store. One is an SVG that stands in its URL as text. */
function from_another_computer({ url }: Services) {
  const tpx = structuredClone(sample) as unknown as ProjectDocument;
  const styles = Object.values(tpx.theatre.styles);
  for (const style of styles) style.cdn_url = `${url}/files/${style.id}`;
  Object.assign(styles[0] ?? {}, { url: `data:image/svg+xml,${encodeURIComponent(SVG)}` });
  return tpx;
}

const count_uploads = ({ received }: Services) =>
  received.filter(({ method, path }) => method === 'POST' && path.startsWith('/upload')).length;

test('a work is saved whole; a failed save and an edit during a save stay unsaved', async () => {
  await using opened = await open_signed_in(from_another_computer);
  const { page, services, user } = opened;
  // Going back would change the URL alone.
  const count_pages = () => page.evaluate(() => history.length);
  const pages = await count_pages();
  await move_actor(page, 1);
  await save(page);
  await notice(page, 'Saved to the cloud');
  const id = work_id(page);
  expect(await count_pages()).toBe(pages);
  const [first] = await saved_documents(user, id);
  for (const { url } of Object.values(first?.theatre.styles ?? { none: { url: '' } }))
    expect((await fetch(url ?? '')).headers.get('content-type')).toMatch(/^image/);

  // The session has ended: the user is asked to sign in.
  services.set_fault(SAVE_WORK, { status: 401 });
  await move_actor(page, 2);
  await button(page, 'Save').click();
  await page.getByPlaceholder('Password').waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await notice(page, 'Your work is not saved yet');
  await save_has_ended(page);

  services.received.length = 0;
  services.set_fault(SAVE_WORK, { drop: true });
  await button(page, 'Save').click();
  await button(page, 'Save to local').waitFor();
  // The spinner under the pointer is gone, and the button's tip must not stay.
  await page.mouse.move(700, 700);
  await page.getByRole('tooltip').waitFor({ state: 'detached' });
  // They lie in the cloud since the attempt before.
  expect(count_uploads(services)).toBe(0);

  let release = () => {};
  services.set_fault(SAVE_WORK, { until: new Promise<void>((done) => (release = done)) });
  await Promise.all([page.waitForRequest(`**${SAVE_WORK}`), button(page, 'Retry').click()]);
  await move_actor(page, 3);
  release();
  await save_has_ended(page);
  expect(await saved_places(user, id)).toEqual([2, 1]);
  await choose_in_menu(page, 'File', 'New Project');
  await button(page, 'New Blank Project').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click();

  services.received.length = 0;
  await save(page, () => choose_in_menu(page, 'File', 'Save as'));
  // The cover and the document.
  expect(count_uploads(services)).toBe(2);
  expect(work_id(page)).not.toBe(id);
  expect(await saved_places(user, work_id(page))).toEqual([3]);

  await choose_in_menu(page, 'Child 1', 'My Project');
  await page.getByRole('dialog').getByText(sample.project_name, { exact: true }).click();
  await page.waitForURL(`**/#${id}`);
  await expect.poll(() => x_field(page).inputValue()).toBe('2');
});

test('an older version is previewed, which can be left while it loads, and restored; a restore that fails leaves the history usable', async () => {
  await using opened = await open_signed_in();
  const { page, services, user } = opened;
  await move_actor(page, 1);
  await save(page);
  await move_actor(page, 2);
  const number = page.locator('.blocklySvg').getByText('0.2');
  await number.click({ force: true });
  await page.keyboard.type('7');
  await page.keyboard.press('Enter');
  await number.waitFor({ state: 'detached' });
  const preview = page.frameLocator('[name=tavlon_history]');
  services.set_fault('/tavlon/work/tpx/decode', { until: new Promise(() => {}) });
  await choose_in_menu(page, 'File', 'Restore History Version');
  await preview.getByRole('button', { name: 'Return to project' }).click();
  services.set_fault('/tavlon/work/tpx/decode', undefined);

  // What is changed while the history waits for the save is in no version before the restore.
  await move_actor(page, 3);
  let store = () => {};
  services.set_fault('/tavlon/r2/work', { until: new Promise<void>((done) => (store = done)) });
  const is_storing = page.waitForRequest('**/tavlon/r2/work');
  await choose_in_menu(page, 'File', 'Restore History Version');
  await is_storing;
  await move_actor(page, 4);
  store();
  await page.getByRole('button', { name: 'TV4' }).last().click();
  // The scripts under the history take no keys.
  await page.keyboard.press('Control+z');
  expect(await number.count()).toBe(0);
  await expect.poll(() => x_field(preview).inputValue()).toBe('1');

  // An earlier choice on a line that hangs holds up no later one.
  const versions = page.getByRole('button', { name: 'TV4' });
  await versions.first().click();
  await expect.poll(() => x_field(preview).inputValue()).toBe('2');
  services.set_fault('/tavlon/work/tpx/decode', { until: new Promise(() => {}) });
  await button(page, 'Restore this version').click();
  await versions.last().click();

  services.set_fault('/tavlon/work/tpx/decode', { status: 500 });
  await button(page, 'Restore this version').click();
  await notice(page, 'could not be restored');
  services.set_fault('/tavlon/work/tpx/decode', undefined);
  await save(page, () => button(page, 'Restore this version').click());
  await editor_is_ready(page);
  expect(await x_field(page).inputValue()).toBe('1');
  expect(await saved_places(user, work_id(page))).toEqual([1, 4, 3, 2, 1]);
});
