import { strToU8, zipSync } from 'fflate';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { block_map, menu, op, own_block, type TestBlock } from '#features/scratch/testing/sb3_blocks.ts';
import { program_project } from '#runtime/testing/program_project.ts';
import { notice } from '../../support/browser.ts';
import { button, choose_in_menu, save_to_local } from '../../support/editor.ts';
import { endless_drawing } from '../../support/endless_drawing.ts';
import { open_project, page_point, press_start, read_out } from '../../support/program.ts';
import { page_colour } from '../../support/stage_colour.ts';
import { install_audio_probe, MICROPHONE_PITCH } from '../sounds/audio_probe.ts';

const SQUARE = '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="20"><rect width="40" height="20"/></svg>';

/** As drawing programs write it. */
const HAZY = `<!DOCTYPE svg [<!ENTITY ns "http://www.w3.org/2000/svg">]><!-- <svg> -->
<s:svg xmlns:s="&ns;" width="40" height="20" viewBox="-5 0 40 20">
  <s:filter id="a"><s:feGaussianBlur/></s:filter><s:path d="M0 0h9v9" filter="url(#a)"/>
</s:svg>`;

/** IMA ADPCM. Each block is half a wave, 11 samples at 8800 a second: 400 Hz. */
function adpcm_tone() {
  const wave = [0x20, 0xe0].flatMap((level) => [0, level, 0, 0, 0x91, 0x91, 0x91, 0x91, 0x91]);
  const blocks = Array.from({ length: 24_000 }, () => wave).flat();
  const header = Buffer.alloc(44);
  header.write('RIFF....WAVEfmt ');
  for (const [at, value] of [
    [16, 16],
    [20, 17],
    [22, 1],
    [24, 8800],
    [32, 9],
  ] as const)
    header.writeUInt16LE(value, at);
  header.write('data', 36);
  header.writeUInt32LE(blocks.length, 40);
  return Buffer.concat([header, Buffer.from(blocks)]);
}

const WIDE_STAGE = { width: 960, height: 720 };

const note = (ITEM: TestBlock | string) => op('data_addtolist', { ITEM }, { LIST: 'out' });
const argument = (VALUE: string) => op('argument_reporter_string_number', {}, { VALUE });
const x_position = op('motion_xposition');
const subtract = own_block('take %s from %s', ['b?', 'b!'], true);

const blocks = block_map(
  [
    op('event_whenflagclicked'),
    op('motion_movesteps', { STEPS: 10 }),
    op('motion_setx', { X: x_position }),
    note(x_position),
    op('motion_turnright', { DEGREES: 130 }),
    note(op('motion_direction')),
    subtract.call({ 'b!': 9, 'b?': 2 }),
    op('control_delete_this_clone'),
    op('looks_switchcostumeto', { COSTUME: op('operator_join', { STRING1: 'tw', STRING2: 'o' }) }),
    note(op('looks_costumenumbername', {}, { NUMBER_NAME: 'number' })),
    op('event_broadcastandwait', { BROADCAST_INPUT: 'go on' }),
    op('control_create_clone_of', { CLONE_OPTION: menu('_myself_') }),
    op('looks_sayforsecs', { MESSAGE: 'Hello', SECS: 2 }),
  ],
  [
    subtract.define,
    note(op('operator_subtract', { NUM1: argument('b!'), NUM2: argument('b?') })),
    op('control_stop', {}, { STOP_OPTION: 'this script' }),
    note('never'),
  ],
  [op('event_whenbroadcastreceived', {}, { BROADCAST_OPTION: 'go on' }), note('<heard & "told">')],
  [op('control_start_as_clone'), note('clone'), op('sound_playuntildone', { SOUND_MENU: menu('beep') })],
);

function sb3_file() {
  const costume = (name: string, assetId = 'square') => ({
    name,
    assetId,
    dataFormat: 'svg',
    rotationCenterX: 0,
    rotationCenterY: 10,
  });
  const backdrop = { ...costume('floor', 'square'), rotationCenterY: 60 };
  // Scratch lets one drag a pen block to the stage, where it does nothing.
  const scripts = block_map([op('pen_penDown')]);
  const stage = { isStage: true, name: 'Stage', costumes: [backdrop], lists: { out: ['out', []] }, blocks: scripts };
  const sounds = [{ name: 'beep', assetId: 'beep', dataFormat: 'wav' }];
  const others = ['endless', 'hazy'].map((name) => costume(name, name));
  const costumes = [costume('one'), costume('broken', 'broken'), costume('two'), ...others];
  const sprite = { isStage: false, name: 'Dog', x: 10, y: -20, size: 50, direction: 90, costumes, sounds, blocks };
  const monitors = [{ id: 'out', visible: true, x: 5, y: 5, width: 0, height: 0 }];
  return zipSync({
    'project.json': strToU8(JSON.stringify({ targets: [stage, sprite], monitors })),
    'square.svg': strToU8(SQUARE),
    // Neither the comments nor the tags end.
    'broken.svg': strToU8('<svg '.repeat(100_000) + '<!--'.repeat(100_000)),
    'endless.svg': strToU8(endless_drawing),
    'hazy.svg': strToU8(HAZY),
    'beep.wav': adpcm_tone(),
  });
}

async function import_file(page: Page, name: string, bytes: Uint8Array) {
  await choose_in_menu(page, 'File', 'Scratch File');
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Open .sb3 File').click();
  await (await chooser).setFiles({ name, mimeType: 'application/zip', buffer: Buffer.from(bytes) });
}

const actor = (page: Page, name: string) => page.locator('#content_entity').getByText(name, { exact: true });

test('a Scratch project takes the place of the open one and runs; a file that is none changes nothing', async () => {
  await using opened = await open_project(program_project({ Scene: { Cat: [] } }), (page) =>
    page.addInitScript(install_audio_probe, MICROPHONE_PITCH),
  );
  const { page, problems } = opened;
  await import_file(page, 'old.sb2', sb3_file());
  await notice(page, 'Only supports sb.3 file format');
  await import_file(page, 'empty.sb3', zipSync({}));
  await notice(page, 'Error. Please check the upload file.');
  await actor(page, 'Cat').waitFor();

  await import_file(page, 'my.game.sb3', sb3_file());
  await actor(page, 'Dog').waitFor();
  // The broken costume.
  await notice(page, 'Some images or sounds could not be imported');
  await notice(page, 'endless · They take too long to draw');
  const tpx = await save_to_local(page);
  expect(tpx.project_name).toBe('my.game');
  expect(Object.values(tpx.theatre.actors)).toMatchObject([{ x: 20, y: -40, rotation: 0, scale: 50 }]);
  const { styles } = Object.values(tpx.theatre.actors)[0] ?? { styles: [] };
  const endless = expect.stringMatching(/^data:image\/svg/);
  expect(styles.map((id) => tpx.theatre.styles[id])).toMatchObject([
    { name: 'one', rotate_center: { x: -40, y: 0 } },
    { name: 'two' },
    { name: 'endless', url: endless },
    { name: 'hazy', rotate_center: { x: -30, y: 0 } },
  ]);

  const colour_at = async (x: number, y: number) => page_colour(page, await page_point(page, { x, y }, WIDE_STAGE));
  expect(await colour_at(70, 90)).toBe('#000');
  expect(await colour_at(200, 200)).toBe('#fff');

  await press_start(page);
  await page.waitForFunction(() => audio_probe.pitch() === 400);
  expect(await read_out(page, { x: -470, y: 350 }, WIDE_STAGE)).toEqual([
    '20',
    '-140',
    '7',
    '2',
    '<heard & "told">',
    'clone',
  ]);
  expect(problems).toEqual([]);
});

test('a file is not blamed when the code that reads it cannot be loaded', async () => {
  await using opened = await open_project(program_project({ Scene: { Cat: [] } }), (page) =>
    page.route('**/sb3_worker*', (route) => route.abort()),
  );
  const { page } = opened;
  await import_file(page, 'game.sb3', sb3_file());
  await notice(page, 'Something wrong with the network. Please try later.');
  await actor(page, 'Cat').waitFor();
});
