import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { at_rest, notice, type Services } from '../../support/browser.ts';
import { button, choose_in_menu, move_actor } from '../../support/editor.ts';
import { press_start } from '../../support/program.ts';
import { open_signed_in } from '../cloud/cloud_editor.ts';
import { choose_in_help, edit_work, expect_work, player } from './learner.ts';

const RECORD = '/tavlon/course/primary-course/user/watch/record';
const records = ({ received }: Services) =>
  received.filter(({ path }) => path === RECORD).map(({ text }) => JSON.parse(text));

async function choose_course(page: Page, title: string) {
  await choose_in_help(page, 'Basic Tutorial');
  await page.getByRole('button', { name: title }).click();
}

/** Where the video began to play. It stands still from now on, however long the test takes. */
async function first_second(page: Page) {
  await page.waitForFunction(() => document.querySelector('video')?.played.length);
  return page.locator('video').evaluate((video: HTMLVideoElement) => {
    video.playbackRate = 0;
    return video.played.start(0);
  });
}

const seek = (page: Page, second: number) =>
  page.locator('video').evaluate((video: HTMLVideoElement, to) => {
    video.currentTime = to;
  }, second);

test('a course goes on where it was left, floats over the editor, and posts one record when it is closed', async () => {
  await using opened = await open_signed_in();
  const { page, services, user, problems } = opened;
  await user.request('POST', RECORD, { course_id: 2, progress: 30 });
  await edit_work(page);
  await choose_course(page, 'Star Ship');
  await button(page, 'Cancel').click();
  await expect_work(page, 'New project');
  await choose_course(page, 'Star Ship');
  await button(page, 'Do not save').click();
  await expect_work(page, 'Star Ship');
  expect(await first_second(page)).toBeCloseTo(30, 0);

  await at_rest(page);
  const { x = 0, y = 0 } = (await player(page).boundingBox()) ?? {};
  await page.mouse.move(x + 200, y + 20);
  await page.mouse.down();
  await page.mouse.move(x + 100, y - 30, { steps: 3 });
  await page.mouse.up();
  // A click beside the player would stop the program.
  await press_start(page);
  await button(page, 'Minimize').click();
  await player(page).waitFor({ state: 'hidden' });
  await button(page, 'Video').click();
  await button(page, 'Stop').click();
  await expect.poll(() => player(page).boundingBox()).toMatchObject({ x: x - 100, y: y - 50 });

  await seek(page, 40);
  for (const answer of ['Keep Learning', 'Leave']) {
    await button(page, 'Close').click();
    await button(page, answer).click();
  }
  await player(page).waitFor({ state: 'detached' });
  await expect.poll(() => records(services)).toHaveLength(2);
  expect(records(services)[1]).toEqual({ course_id: 2, progress: 40 });
  expect(problems).toEqual([]);
});

test('a finished course starts anew; its first save invites to publish; releasing or loading ends it', async () => {
  await using opened = await open_signed_in();
  const { page, services, user } = opened;
  await user.request('POST', RECORD, { course_id: 1, progress: 999 });
  await page.clock.install();
  await page.goto(`${services.url}/?course_id=1`);
  await expect_work(page, 'The Growing Dog');
  expect(await first_second(page)).toBe(0);

  // Of a copy the clock makes a version, which is not yet what the user saves.
  await choose_in_menu(page, 'File', 'Save as');
  await notice(page, 'Saved to the cloud');
  await move_actor(page, 44);
  await Promise.all([page.waitForResponse('**/tavlon/r2/work'), page.clock.fastForward(301_000)]);
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  await Promise.all([page.waitForResponse('**/first-created?course_id=1'), button(page, 'Save').click()]);
  await page.getByRole('dialog').getByRole('button', { name: 'Publish', exact: true }).click();
  await player(page).waitFor({ state: 'detached' });
  await page.getByText('A dog that grows with every bark.').waitFor();
  await button(page, 'Close').click();

  await choose_course(page, 'Rainbow Sun');
  await first_second(page);
  await seek(page, 5);
  // A file that is refused changes nothing.
  const chooser = page.waitForEvent('filechooser');
  await choose_in_menu(page, 'File', 'Open Local File');
  await (await chooser).setFiles({ name: 'broken.tpx4', mimeType: '', buffer: Buffer.from('{') });
  await notice(page, 'check the upload file');
  expect(await player(page).isVisible()).toBe(true);
  await choose_in_menu(page, 'File', 'New Project');
  await button(page, 'New Blank Project').click();
  await player(page).waitFor({ state: 'detached' });
  await expect.poll(() => records(services).map(({ course_id }) => course_id)).toEqual([1, 3]);
});
