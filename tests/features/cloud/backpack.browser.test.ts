import { expect, test } from 'vitest';
import { notice } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';
import { open_signed_in } from './cloud_editor.ts';

test('an actor goes into the backpack as URLs, and is moved to a new group', async () => {
  await using opened = await open_signed_in();
  const { page, user } = opened;
  const read = async (path: string) => (await user.request('GET', path)).json();
  await page.locator('#content_entity').getByText('Velmora').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Add to backpack' }).click();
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

  const group = (await read('/web/backpacks/groups')).find(({ name }: { name: string }) => name === 'Moths');
  const [material] = (await read(`/web/v4/backpacks/materials/${group.id}/materials?offset=0&limit=25`)).items;
  const stored = await (await fetch(material.resource_url)).text();
  expect(stored).toContain(material.preview_url);
  expect(stored).not.toContain('data:');
});
