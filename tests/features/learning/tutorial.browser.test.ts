import { expect, test } from 'vitest';
import { at_rest, notice, open_page, speak_english } from '../../support/browser.ts';
import { button, editor_is_ready } from '../../support/editor.ts';
import { press_start } from '../../support/program.ts';
import { choose_in_help, edit_work, expect_work, player } from './learner.ts';

test('the first visit brings the card, the video with its project and the hint; the second one nothing', async () => {
  await using opened = await open_page('', {
    async prepare(page, services) {
      services.allow_first_visit();
      await speak_english(page);
    },
  });
  const { page, problems } = opened;
  await button(page, 'Start Creating').click();
  await expect_work(page, 'My First Program');
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
  await choose_in_help(page, 'Guidance');
  await notice(page, 'A tutorial is already open');
  await player(page).getByRole('button', { name: 'Close' }).click();
  await page.getByText('The newbie guide is put in').waitFor();
  await page.keyboard.press('Escape');
  await page.locator('.help-hint').waitFor({ state: 'detached' });

  await page.reload();
  await page.waitForFunction(() => 'ot_adapter' in window);
  await editor_is_ready(page);
  // A card would be in the way of the menu. Opened from there, it asks about changes and ends without the hint.
  await edit_work(page);
  await choose_in_help(page, 'Guidance');
  await button(page, 'Start Creating').click();
  await button(page, 'Cancel').click();
  await button(page, 'Close').click();
  await page.locator('.tutorial-card').waitFor({ state: 'detached' });
  expect(await page.locator('.help-hint, .floating-player, .blur').count()).toBe(0);
  await expect_work(page, 'New project');
  expect(problems).toEqual([]);
});

test('on a slow line the card waits for the next visit, rather than open over a game', async () => {
  let answer = () => {};
  await using opened = await open_page('', {
    async prepare(page, services) {
      services.allow_first_visit();
      services.set_fault('/web/users/details', { until: new Promise<void>((done) => (answer = done)) });
      await speak_english(page);
    },
  });
  const { page } = opened;
  await editor_is_ready(page);
  await press_start(page);
  await Promise.all([page.waitForResponse('**/web/users/details'), answer()]);
  await at_rest(page);
  expect(await page.locator('.tutorial-card').count()).toBe(0);
  await page.reload();
  await page.locator('.tutorial-card').waitFor();
});
