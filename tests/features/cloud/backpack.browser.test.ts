import type { Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { program_project } from '#runtime/testing/program_project.ts';
import { notice } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';
import { open_signed_in } from './cloud_editor.ts';

test('an actor goes into the backpack as URLs, and is moved to a new group; others go in one beside the other, one though it is deleted', async () => {
  await using opened = await open_signed_in();
  const { page, user } = opened;
  const read = async (path: string) => (await user.request('GET', path)).json();
  async function choose(entry: string, actor = 0) {
    await page.locator('#content_entity').getByText('Velmora').nth(actor).click({ button: 'right' });
    await page.getByRole('menuitem', { name: entry }).click();
  }
  await choose('Add to backpack');
  await notice(page, 'Successfully added to');

  await button(page, 'Backpack').click();
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Velmora.* …$/ })
    .click();
  await page.getByRole('menuitem', { name: 'Move to group' }).click();
  await page.getByPlaceholder('To create group').fill('Moths!');
  await page.keyboard.press('Enter');
  await page
    .getByRole('dialog', { name: 'Move to group' })
    .locator('[aria-current=true]', { hasText: 'Moths' })
    .waitFor();
  await button(page, 'Confirm').click();
  await page.getByText('No relevant material').waitFor();

  const groups: { id: string; name: string }[] = await read('/web/backpacks/groups');
  const materials_of = async (group?: { id: string }) =>
    (await read(`/web/v4/backpacks/materials/${group?.id}/materials?offset=0&limit=25`)).items;
  const [material] = await materials_of(groups.find(({ name }) => name === 'Moths'));
  const stored = await (await fetch(material.resource_url)).text();
  expect(stored).toContain(material.preview_url);
  expect(stored).not.toContain('data:');

  await page.keyboard.press('Escape');
  await choose('Copy');
  const held: Route[] = [];
  await page.route(/tpxp/, (route) => void held.push(route), { times: 1 });
  await choose('Add to backpack', 1);
  await expect.poll(() => held).toHaveLength(1);
  await notice(page, 'Uploading');
  // An impatient hand.
  await choose('Add to backpack', 1);
  await choose('Add to backpack');
  const others = () => materials_of(groups.find(({ name }) => name !== 'Moths'));
  await expect.poll(others).toHaveLength(1);
  const copy = page.locator('#content_entity article', { hasText: 'Velmora' }).nth(1);
  await copy.hover();
  await copy.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await copy.waitFor({ state: 'detached' });
  await button(page, 'Backpack').click();
  const tiles = page.locator('.backpack-tile');
  await expect.poll(() => tiles.count()).toBe(1);
  await held[0]?.continue();
  await expect.poll(() => tiles.count()).toBe(2);
  await page.getByText('Uploading').waitFor({ state: 'detached' });
  const image_of = async ({ preview_url }: { preview_url: string }) => (await fetch(preview_url)).text();
  const [image, of_deleted] = await Promise.all((await others()).map(image_of));
  expect(of_deleted).toBe(image);
});

test('the backpack gets the URL of an image that cannot be had now, and no question mark', async () => {
  const project = JSON.parse(program_project({ scene: { Cat: [] } }));
  await using opened = await open_signed_in(({ url }) => {
    project.theatre.styles.blue.url = `${url}/not_there.png`;
    return project;
  });
  const { page, services } = opened;
  await page.locator('#content_entity').getByText('Cat', { exact: true }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Add to backpack' }).click();
  await notice(page, 'Successfully added to');
  const sent = services.received.find(({ path }) => path === '/web/backpacks/materials');
  expect(JSON.parse(sent?.text ?? '').preview_url).toBe(project.theatre.styles.blue.url);
});

test('whoever puts an actor into the backpack after the session has ended is asked to sign in', async () => {
  await using opened = await open_signed_in();
  const { page } = opened;
  await page.context().clearCookies();
  await page.locator('#content_entity').getByText('Velmora').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Add to backpack' }).click();
  await notice(page, 'User not logged in');
});
