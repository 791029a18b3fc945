import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { stored_scripts } from '#runtime/testing/stored_scripts.ts';
import { block, call, define } from '#vorn/testing';
import sample from '../../../services/jumping_velmora.json';
import { start_test_services } from '../../../services/testing.ts';
import { at_rest, connect_browser } from '../../support/browser.ts';
import { open_as, sees_people } from './editors.ts';
import { card } from './hands.ts';
import { make_team, type User } from './team.ts';

const CALL = 'procedures_2_callnoreturn';

/** The background defines jump(height), and the sprite calls it. */
function project_with_call() {
  const project = structuredClone(sample);
  const [scene] = Object.values(project.theatre.scenes);
  const [actor] = Object.values(project.theatre.actors);
  if (!scene || !actor) throw new Error('There is no sprite.');
  const calls = stored_scripts(actor.id, [block('start_on_click'), call('jump', 5)]);
  const mutation = '<mutation name="jump"><procedures_2_parameter_shadow name="height" value="0"/></mutation>';
  for (const one of Object.values(calls.blocks)) if (one.type === CALL) Object.assign(one, { mutation });
  const definition = stored_scripts(scene.id, [define('jump', ['height'])]);
  for (const one of Object.values(definition.blocks))
    if (one.type === 'procedures_2_defnoreturn') one.mutation = '<mutation><arg name="height"/></mutation>';
  Object.assign(actor, { block_data_json: calls });
  Object.assign(scene, { block_data_json: definition });
  return project;
}

const scripts = (page: Page) => page.locator('#workspace .blocklySvg');
const shows = (page: Page, text: string) => scripts(page).getByText(text, { exact: true }).first().waitFor();

test('whoever types into a call goes on while a friend changes its function', async () => {
  await using services = await start_test_services();
  await using browser = await connect_browser();
  const { work_id, author, friends } = await make_team(services, project_with_call(), 1);
  const a = await open_as(browser, author, `#${work_id}`);
  const b = await open_as(browser, friends[0] as User, `#${work_id}`);
  await Promise.all([sees_people(a, 2), sees_people(b, 2)]);
  await card(a, 'Velmora_Jump_Jump').click();
  await card(b, 'Background').click();
  await Promise.all([shows(a, 'jump'), shows(b, 'jump')]);
  const call_in = async (page: Page) => {
    const [actor] = Object.values((await page.evaluate(() => ot_adapter.getDoc()?.theatre))?.actors ?? {});
    const { blocks = {}, connections = {} } = actor?.block_data_json ?? {};
    const found = Object.values(blocks).find(({ type }) => type === CALL);
    const values = Object.keys(connections[found?.id ?? ''] ?? {}).map((id) => blocks[id]?.fields.NUM);
    return [found?.fields.NAME, ...values.sort()].join(' ');
  };

  await scripts(a).getByText('5', { exact: true }).click({ force: true });
  await a.keyboard.type('12');
  await at_rest(b);
  await scripts(b).locator('.blocklyMutationButton').last().click();
  await b.keyboard.type('speed');
  await b.keyboard.press('Enter');
  await shows(a, 'speed');
  await a.keyboard.type('3');
  await a.keyboard.press('Enter');
  await expect.poll(() => call_in(b)).toBe('jump 0 123');

  const glow = scripts(a).locator('[filter="url(#blocklySelectedFilter)"]');
  await scripts(a).getByText('jump', { exact: true }).click({ force: true });
  await glow.waitFor();
  await scripts(b).getByText('jump', { exact: true }).click({ force: true });
  await b.getByRole('textbox').last().fill('leap');
  await b.keyboard.press('Enter');
  await shows(a, 'leap');
  expect(await glow.count()).toBe(1);
  await a.keyboard.press('Delete');
  await expect.poll(() => call_in(b)).toBe('');
});
