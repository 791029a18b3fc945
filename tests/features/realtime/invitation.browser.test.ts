import { expect, test } from 'vitest';
import { button } from '../../support/editor.ts';
import { open_signed_in } from '../cloud/cloud_editor.ts';

test('a friend who was removed comes back with the code that the panel then shows', async () => {
  await using opened = await open_signed_in();
  const { page, services } = opened;
  const friend = services.add_user();
  const join = async (invite_code: string) =>
    (await friend.request('POST', '/coll/tavlon/collaborator/code/add-collaborator', { invite_code })).status;
  for (const name of ['Collaboration', 'Start Collaboration', 'Copy Link']) await button(page, name).click();
  const field = page.getByLabel('Invite Code', { exact: true });
  const code = await field.inputValue();
  expect(await join(code)).toBe(200);
  await button(page, 'Can edit').click();
  await page.getByRole('menuitem', { name: 'Remove' }).click();
  await expect.poll(() => field.inputValue()).not.toBe(code);
  expect([await join(code), await join(await field.inputValue())]).toEqual([422, 200]);
});

test('Tab leads on from the code that a friend types', async () => {
  await using opened = await open_signed_in();
  const { page } = opened;
  for (const name of ['Collaboration', 'Enter Invite Code']) await button(page, name).click();
  await page.keyboard.type('ab12cd');
  await page.keyboard.press('Tab');
  const focused = await page.evaluate(() => document.activeElement?.textContent);
  expect([focused, await page.getByLabel('Invite Code', { exact: true }).inputValue()]).toEqual(['Cancel', 'AB12CD']);
});
