import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import sample from '../../../services/jumping_velmora.json';
import { start_test_services } from '../../../services/testing.ts';
import { connect_browser, notice } from '../../support/browser.ts';
import { button, editor_is_ready } from '../../support/editor.ts';
import { open_as, sees_people } from './editors.ts';
import { accept_invite, make_team, type User } from './team.ts';

const actor_x = (page: Page) => page.evaluate(() => Object.values(ot_adapter.getDoc()?.theatre.actors ?? {})[0]?.x);

/** Those that the user has shared, or the ones of others. */
async function list_works(page: Page, of_others: boolean) {
  await button(page, 'Child 1').last().click();
  await page.getByRole('menuitem', { name: 'My Project' }).click();
  const label = page.locator('.of-author');
  return page.locator('.work-card').filter(of_others ? { hasNot: label } : { has: label });
}

test('a shared work stays shared when its author gives up joining another, and is left when it is deleted', async () => {
  await using services = await start_test_services();
  const browser = await connect_browser();
  const { work_id, author, friends } = await make_team(services, sample, 1);
  const other = await make_team(services, sample, 0);
  await accept_invite(author, other.invite_code);
  const a = await open_as(browser, author, `#${work_id}`, (page) =>
    // Its room does not answer.
    page.routeWebSocket(new RegExp(`work_id=${other.work_id}`), () => {}),
  );
  await sees_people(a, 1);
  const b = await open_as(browser, friends[0] as User, `#${work_id}`);
  await sees_people(b, 2);

  await (await list_works(a, true)).getByRole('button').first().click();
  await a.locator('#tavlon-loader-wrap').getByText('Cancel').click();
  await a.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  await a.getByRole('textbox', { name: 'x', exact: true }).fill('77');
  await a.keyboard.press('Enter');
  await expect.poll(() => actor_x(b)).toBe(77);

  const own = await list_works(a, false);
  await own.hover();
  await own.getByRole('button', { name: 'Delete' }).click();
  await button(a, 'Confirm').click();
  await a.getByText('The creator deleted this project').waitFor();
  await button(a, 'OK').click();
  await expect.poll(() => a.evaluate(() => ot_adapter.getDoc()?.project_name)).toBe('New project');
  await browser.close();
});

test('an author who saves while the work is deleted on another device goes on in a new one', async () => {
  await using services = await start_test_services();
  const browser = await connect_browser();
  const { work_id, author } = await make_team(services, sample, 0);
  const page = await open_as(browser, author, `#${work_id}`);
  await sees_people(page, 1);
  await page.getByRole('textbox', { name: 'x', exact: true }).fill('77');
  await page.keyboard.press('Enter');

  let go_on = () => {};
  const until = new Promise<void>((resolve) => {
    go_on = resolve;
  });
  services.set_fault('/tavlon/work/checkname', { until });
  await Promise.all([page.waitForRequest('**/tavlon/work/checkname*'), page.keyboard.press('Control+s')]);
  await author.request('DELETE', `/tavlon/common/work/${work_id}/temporarily`);
  await notice(page, 'This project was deleted while you were saving it');
  go_on();
  await notice(page, 'Saved to the cloud');
  await page.waitForURL(({ hash }) => hash !== `#${work_id}`);
  await page.reload();
  await editor_is_ready(page);
  expect(await actor_x(page)).toBe(77);
  expect(await page.getByText('The creator deleted this project').count()).toBe(0);
  await browser.close();
});
