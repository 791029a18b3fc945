import { expect, test } from 'vitest';
import { program_project } from '#runtime/testing/program_project.ts';
import { start_test_services } from '../../../services/testing.ts';
import { connect_browser } from '../../support/browser.ts';
import { open_as, sees_people } from './editors.ts';
import { card } from './hands.ts';
import { make_team, type User } from './team.ts';

test('a name outlasts what a friend does with its sprite while it is typed, and is written once', async () => {
  await using services = await start_test_services();
  await using browser = await connect_browser();
  const project = JSON.parse(program_project({ Scene: { Cat: [], Dog: [] } }));
  const { work_id, author, friends } = await make_team(services, project, 1);
  const a = await open_as(browser, author, `#${work_id}`);
  const b = await open_as(browser, friends[0] as User, `#${work_id}`);
  await Promise.all([sees_people(a, 2), sees_people(b, 2)]);
  const choose = async (page: typeof a, sprite: string, entry: string) => {
    await card(page, sprite).click({ button: 'right' });
    await page.getByRole('menuitem', { name: entry }).click();
  };

  await choose(a, 'Cat', 'Change name');
  await a.keyboard.type('Kit');
  await b.evaluate(() => {
    const [scene = ''] = ot_adapter.getDoc()?.theatre.scenes_order ?? [];
    ot_adapter.applyOpFromIDE([['theatre', 'scenes', scene, 'group_order', [0, { d: 0 }], [1, { p: 0 }]]]);
  });
  await expect.poll(() => a.locator('.entity').first().getAttribute('data-entity-id')).toBe('Dog');
  await a.keyboard.type('ten');
  await choose(b, 'Cat', 'Create Group');
  await card(b, 'Kitten').waitFor();

  await choose(a, 'Dog', 'Change name');
  await a.keyboard.type('Wolf');
  // A save takes what is typed so far.
  await a.keyboard.press('Control+s');
  await choose(b, 'Wolf', 'Change name');
  await b.keyboard.type('Fox');
  await b.keyboard.press('Enter');
  await expect.poll(() => a.getByRole('textbox', { name: 'Change name' }).inputValue()).toBe('Fox');
  await a.keyboard.press('Enter');
  await card(a, 'Fox').waitFor();
});
