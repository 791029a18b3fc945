import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { notice, open_page, remember } from '../support/browser.ts';
import { button, open_editor } from '../support/editor.ts';

const icon = '/favicon_tv4.png';
const act_window = { cover_url: [icon], act_url: '', frame_rate: 500, frame_number: 1, count_color: '', icon };

async function open_plan_dialog(page: Page) {
  await button(page, 'Help').click();
  await page.getByRole('menuitem', { name: 'Tool' }).hover();
  await page.getByRole('menuitem', { name: 'Teaching Plan' }).click();
}

test('a style sheet that has failed is loaded again, and one that is slow is waited for', async () => {
  const held: Route[] = [];
  await using opened = await open_page('', {
    async prepare(page, services) {
      await page.context().addCookies([services.add_user().cookie]);
      await remember(page, { language: 'en', lastest_show_act_id: '1' });
      const json = { act_list: [], act_window, lastest_act_update_id: '1' };
      await page.route('**/choiceness/list', (route) => route.fulfill({ json }));
      await page.route('**/teach_plan_dialog-*.css', (route) => route.abort(), { times: 1 });
      await page.route('**/coll_panel-*.css', (route) => route.abort(), { times: 1 });
      await page.route('**/promotions-*.css', (route) => void held.push(route));
    },
  });
  const { page } = opened;
  await expect.poll(() => held.length).toBe(1);
  await open_plan_dialog(page);
  await notice(page, 'Something wrong with the');
  await held[0]?.continue();

  await button(page, 'Featured Events').click();
  await page.locator('.operation-popup').getByRole('button', { name: 'Close' }).click();

  await open_plan_dialog(page);
  await button(page, 'Generate').waitFor();
  const links = page.locator('link[href*="teach_plan_dialog"][rel="stylesheet"]');
  expect(await links.first().evaluate((link: HTMLLinkElement) => link.sheet?.cssRules.length)).toBeGreaterThan(0);
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();

  // A panel of the header that cannot be loaded leaves the editor standing.
  const failed = page.waitForEvent('console', (message) => message.text().includes('[Lazy Module Failure]'));
  const closed_panel = page.locator('#coll_button [aria-expanded=false]');
  await closed_panel.click();
  await failed;
  await closed_panel.click();
  await button(page, 'Start Collaboration').waitFor();
});

test('what loads for long can be given up, does not come by itself then, and comes when it is asked for again', async () => {
  const held: Route[] = [];
  await using editor = await open_editor();
  const { page } = editor;
  await page.route('**/paint_editor_host-*.js', (route) => void held.push(route));
  const open_painter = async () => {
    await button(page, 'Add sprites').click();
    await page.getByText('Painter', { exact: true }).click();
  };
  await open_painter();
  await button(page, 'Cancel').click();
  const has_come = page.waitForResponse('**/paint_editor_host-*.js').then((response) => response.finished());
  await held[0]?.continue();
  await has_come;
  await button(page, 'Add Scene').click();
  await page.locator('#screen_2').waitFor();
  expect(await page.getByRole('dialog').count()).toBe(0);
  await open_painter();
  await page.getByRole('dialog').waitFor();
});
