import { expect, test } from 'vitest';
import type { Plyk } from '#plyk';
import { block } from '#vorn/testing';
import { at_rest } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';
import { open_project } from '../../support/program.ts';
import { midi_project } from './midi_project.ts';

declare const Blockly: typeof Plyk;

test('the piano of an older block takes a note, and Escape leaves the chosen one', async () => {
  await using opened = await open_project(midi_project([[block('midi_play_note', { note: '39', beats: 1 })]]));
  const { page, problems } = opened;
  const piano = page.locator('.note-keyboard');
  const on_block = (name: string) => page.locator('.injectionDiv').first().getByText(name, { exact: true }).first();
  await page.getByText('Cat', { exact: true }).first().click();
  await at_rest(page);
  // The field's own rectangle lies over its text.
  await on_block('C4').click({ force: true });
  await piano.getByRole('button', { name: 'E4', exact: true }).click();
  await button(page, 'Confirm').click();
  await on_block('E4').click({ force: true });
  await piano.getByRole('button', { name: 'G4', exact: true }).click();
  await page.keyboard.press('Escape');
  await piano.waitFor({ state: 'detached' });
  await on_block('E4').click({ force: true });
  // A co-editor chooses another one.
  await page.evaluate(() => {
    for (const one of Blockly.mainWorkspace?.get_all_blocks() ?? []) one.get_field('note')?.load_value('39');
  });
  await button(page, 'Confirm').click();
  await on_block('C4').waitFor();
  expect(problems).toEqual([]);
});
