import { buffer } from 'node:stream/consumers';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { note_out, program_project } from '#runtime/testing/program_project.ts';
import { block, forever, text } from '#vorn/testing';
import { notice } from '../../support/browser.ts';
import { button, save_to_local } from '../../support/editor.ts';
import { endless_drawing } from '../../support/endless_drawing.ts';
import { press_start } from '../../support/program.ts';
import { is_signed_in, open_signed_in } from '../cloud/cloud_editor.ts';
import { install_audio_probe, MICROPHONE_PITCH, tone_file } from '../sounds/audio_probe.ts';
import { sound_project } from '../sounds/sound_project.ts';

const BEAT = '0b6f2c1e-5d0a-4c39-9a57-3e1f7c8d2b44';

const actor = (page: Page, name: string) => page.locator('#content_entity').getByText(name, { exact: true });

async function choose_for(page: Page, name: string, entry: string) {
  await actor(page, name).click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry }).click();
}

async function drop_package(page: Page, ...file: [name: string, content: string]) {
  const dataTransfer = await page.evaluateHandle(([name, content]) => {
    const dropped = new DataTransfer();
    dropped.items.add(new File([content], name));
    return dropped;
  }, file);
  await page.dispatchEvent('#content_stage', 'dragenter', { dataTransfer });
  await page.dispatchEvent('.for-actor', 'drop', { dataTransfer });
}

test('an actor reaches another project through the backpack and as a file, with its image and sound', async () => {
  const play = block('play_audio_and_wait_2', { audio: block('get_audios', { sound_id: BEAT }) });
  const project = sound_project([[block('start_on_click'), note_out(text('here')), forever(play)]], {
    [BEAT]: await tone_file(400, 30),
  });
  await using opened = await open_signed_in(() => JSON.parse(project));
  const { page, problems } = opened;
  const download = page.waitForEvent('download');
  await choose_for(page, 'Cat', 'Export sprite');
  const name = (await download).suggestedFilename();
  const file = await buffer(await (await download).createReadStream());
  await choose_for(page, 'Cat', 'Add to backpack');
  await notice(page, 'Successfully added to');

  await page.addInitScript(install_audio_probe, MICROPHONE_PITCH);
  await page.goto(opened.services.url);
  await is_signed_in(page);
  await button(page, 'Backpack').click();
  await page.getByRole('dialog').getByText('Cat', { exact: true }).click();
  await page.getByRole('button', { name: /\(1\)$/ }).click();
  await actor(page, 'Cat').waitFor();
  await press_start(page);
  await page.waitForFunction(() => audio_probe.pitch() === 400);

  await drop_package(page, name, file.toString());
  await button(page, 'Merge').click();
  await actor(page, 'Cat(1)').waitFor();

  const { theatre, audio, variables } = await save_to_local(page);
  const images = Object.values(theatre.styles).filter(({ name }) => name === 'Blue');
  expect(images.map(({ url }) => url.slice(0, 10))).toEqual(['data:image', 'data:image']);
  expect([Object.keys(audio), Object.keys(variables).length]).toEqual([[BEAT], 1]);
  expect(problems).toEqual([]);
});

test('a package whose image takes too long to draw is asked about, and nothing but its files gets the image', async () => {
  const project = program_project({ scene: { Cat: [] } });
  const { version, theatre, variables } = JSON.parse(project);
  const styles = { blue: { ...theatre.styles.blue, url: `data:image/svg+xml;base64,${btoa(endless_drawing)}` } };
  await using opened = await open_signed_in(() => JSON.parse(project));
  const { page, problems } = opened;
  const entity = { ...theatre.actors.Cat, name: 'Dog' };
  const stranger = { version, theatre: { entity, styles }, variables: { other: variables.out } };
  await drop_package(page, 'stranger.tpxp4', JSON.stringify(stranger));
  await button(page, 'Merge').click();
  await notice(page, 'Blue · They take too long to draw');
  await choose_for(page, 'Dog', 'Add to backpack');
  await notice(page, 'Successfully added to');
  await button(page, 'Backpack').click();
  await page.getByRole('dialog').getByText('Dog', { exact: true }).waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  const saved = Object.values((await save_to_local(page)).theatre.styles);
  expect(saved.map(({ url }) => url)).toEqual([theatre.styles.blue.url, styles.blue.url]);
  expect(problems).toEqual([]);
});
