import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import sample from '../../../services/jumping_velmora.json';
import { start_test_services } from '../../../services/testing.ts';
import { connect_browser } from '../../support/browser.ts';
import { confirm, drag, paint_style, painter_button, read_theatre, show_styles } from '../painter/painter_page.ts';
import { open_as, sees_people } from './editors.ts';
import { hold_network } from './hands.ts';
import { make_team, type User } from './team.ts';

type Kind = 'actors' | 'scenes';

const image_urls = async (page: Page, kind: Kind) => {
  const theatre = await read_theatre(page);
  return Object.values(theatre[kind])[0]?.styles.map((id: string) => theatre.styles[id]?.url) ?? [];
};

async function draw(page: Page, card: string, y: number) {
  await show_styles(page, card);
  await paint_style(page);
  await painter_button(page, 'Pen').click();
  await drag(page, [-60, y], [60, y + 30]);
}

/** What is chosen there would go into the next drawing. */
async function expect_library_to_close(a: Page, b: Page, card: string) {
  await b.locator('.entity:not(.entity-selected)').first().click();
  await paint_style(a);
  await painter_button(a, 'Library').click();
  await a.locator('#material-dialog').waitFor();
  await b.locator(card).hover();
  await b.locator(card).getByRole('button', { name: 'Delete', exact: true }).click();
  await b.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await b.getByRole('dialog', { name: 'Delete this?' }).getByRole('button', { name: 'Delete' }).click();
  await a.locator('.painter').waitFor({ state: 'detached' });
  await a.locator('#material-dialog').waitFor({ state: 'detached' });
}

test.each([
  ['costume', 'actors', '.entity:not(.of-scene)', 'before'],
  ['background', 'scenes', '.entity.of-scene', 'while'],
] as const)('of two friends who draw on one %s, both drawings stay', async (_, kind, card, moment) => {
  await using services = await start_test_services();
  const browser = await connect_browser();
  const { work_id, author, friends } = await make_team(services, sample, 1);
  let line = { is_sending: true, cut() {} };
  const a = await open_as(browser, author, `#${work_id}`, async (page) => {
    line = await hold_network(page);
  });
  const b = await open_as(browser, friends[0] as User, `#${work_id}`);
  await Promise.all([sees_people(a, 2), sees_people(b, 2)]);
  const before = await image_urls(a, kind);

  // B does not hear that the costumes are open at A's already. A would hear of B, and so comes first.
  line.is_sending = false;
  await draw(a, card, -40);
  await draw(b, card, 40);
  if (moment === 'while') await confirm(a);
  await confirm(b);
  await expect.poll(async () => (await image_urls(b, kind))[0]).not.toBe(before[0]);
  const [of_b] = await image_urls(b, kind);
  line.cut();
  await sees_people(b, 2);
  if (moment === 'before') await confirm(a);

  for (const page of [a, b]) await expect.poll(() => image_urls(page, kind)).toHaveLength(before.length + 1);
  const [first, second, ...others] = await image_urls(b, kind);
  expect([first, ...others]).toEqual([of_b, ...before.slice(1)]);
  expect((await b.request.get(String(second))).ok()).toBe(true);
  expect(await image_urls(a, kind)).toEqual(await image_urls(b, kind));
  if (kind === 'actors') await expect_library_to_close(a, b, card);
  await browser.close();
});
