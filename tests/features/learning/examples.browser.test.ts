import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { WorkSourceLabel } from '#document/project_document.ts';
import sample from '../../../services/jumping_velmora.json';
import { at_rest, notice } from '../../support/browser.ts';
import { button, choose_in_menu, open_editor } from '../../support/editor.ts';
import { open_signed_in } from '../cloud/cloud_editor.ts';
import { edit_work, expect_work } from './learner.ts';

async function choose_sample(page: Page, title: string) {
  await choose_in_menu(page, 'File', 'New Project');
  await page.locator('.sample-card', { hasText: title }).click();
}

/** What the work service is told. */
async function save(page: Page) {
  const [response] = await Promise.all([page.waitForResponse('**/tavlon/r2/work'), button(page, 'Save').click()]);
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  return response.request().postDataJSON();
}

test('a sample becomes the origin of the work only when it opens, and Open finds the works', async () => {
  await using opened = await open_signed_in();
  const { page, user, problems } = opened;
  await edit_work(page);
  await choose_sample(page, 'Star Catcher');
  await button(page, 'Cancel').click();
  const kept = await save(page);
  expect(kept.name).toBe('New project');
  expect([kept.sample_id, kept.work_source_label === WorkSourceLabel.SAMPLE]).toEqual(['', false]);

  await choose_sample(page, 'Star Catcher');
  await expect_work(page, 'Star Catcher');
  expect(await save(page)).toMatchObject({ sample_id: '2001', work_source_label: WorkSourceLabel.SAMPLE });

  await user.save_work({ name: 'Moon 2.0', work_url: await user.upload(JSON.stringify(sample)) });
  await choose_in_menu(page, 'File', 'Open');
  await page.getByText('Open Local File').waitFor();
  await page.getByPlaceholder('Search projects').fill('ｍｏｏｎ　２.0');
  await expect.poll(() => page.locator('.work-card b').allTextContents()).toEqual(['Moon 2.0']);
  expect(await page.getByText('Open Local File').count()).toBe(0);
  await page.getByText('Moon 2.0').click();
  await expect_work(page, 'Moon 2.0');
  // Opening a project cancels the uploads that the one before it still had under way.
  expect(problems.filter((problem) => !problem.includes('cancel request'))).toEqual([]);
});

test('the blank card shows without the lists, a bad link opens nothing, and Open asks to sign in', async () => {
  await using opened = await open_editor();
  const { page, services } = opened;
  services.set_fault('/tavlon/sample/banners', { status: 500 });
  await Promise.all([page.waitForResponse('**/banners*'), choose_in_menu(page, 'File', 'New Project')]);
  await button(page, 'New Blank Project').waitFor();
  await button(page, 'Close').click();

  services.set_fault('/tavlon/sample/banners', undefined);
  const bad = { id: '1', title: 'Bad', tpx_url: 'file:///secret', background_url: 'a.png', preview_url: 'a.gif' };
  await page.route('**/sample/samples?*', (route) =>
    route.fulfill({ json: { items: [bad], offset: 0, limit: 11, total: 1 } }),
  );
  await choose_sample(page, 'Bad');
  await notice(page, 'The link of this example cannot be opened');
  await page.getByRole('tab', { name: 'Open Project' }).click();
  await page.locator('.example-dialog').waitFor({ state: 'detached' });
  await page.locator('input[type=password]').waitFor();
});

test('a sample opens when it is clicked while its preview comes', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  let let_in = () => {};
  const until = new Promise<void>((done) => {
    let_in = done;
  });
  await page.route(/\.gif/, (route) => until.then(() => route.continue()));
  await choose_in_menu(page, 'File', 'New Project');
  const card = page.locator('.sample-card', { hasText: 'Star Catcher' });
  await card.waitFor();
  // The dialog grows as it opens, and would leave the pointer beside the card.
  await at_rest(page);
  await card.locator('.work-card-image').hover();
  await card.locator('.sample-preview img[hidden]').waitFor({ state: 'attached' });
  await page.mouse.down();
  let_in();
  await card.locator('.sample-preview img').waitFor();
  await page.mouse.up();
  await expect_work(page, 'Star Catcher');
});
