import { expect, test } from 'vitest';
import { notice } from '../../support/browser.ts';
import { button, editor_is_ready, move_actor, x_field } from '../../support/editor.ts';
import { open_signed_in } from '../cloud/cloud_editor.ts';

test('whoever shares a work hears of what another window has saved, and that window of the sharing', async () => {
  await using opened = await open_signed_in();
  const { page } = opened;
  await move_actor(page, 10);
  await button(page, 'Save').click();
  await notice(page, 'Saved to the cloud');

  const other = await page.context().newPage();
  await other.goto(page.url());
  await editor_is_ready(other);
  await move_actor(other, 20);
  await button(other, 'Save').click();
  await notice(other, 'Saved to the cloud');

  for (const name of ['Collaboration', 'Start Collaboration']) await button(page, name).click();
  await notice(page, 'This project was also saved in another window.');
  await button(page, 'Copy Link').waitFor();

  await move_actor(other, 30);
  await button(other, 'Save').click();
  await notice(other, 'This project is a collaboration now');
  await other.reload();
  await editor_is_ready(other);
  expect(await x_field(other).inputValue()).toBe('10');
});
