import { text as read_text } from 'node:stream/consumers';
import type { Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import type { RawMidi } from '#features/midi/piece.ts';
import { block } from '#vorn/testing';
import { at_rest, notice, remember } from '../../support/browser.ts';
import { button, can_leave } from '../../support/editor.ts';
import { open_project } from '../../support/program.ts';
import { hear, install_audio_probe } from '../sounds/audio_probe.ts';
import { add_midi, import_midi, midi_project, open_midi_panel, piano_roll, piece_of } from './midi_project.ts';

const open_as_visitor = (project: string) =>
  open_project(project, async (page) => {
    await remember(page, { has_visited_midi_guide: 'true' });
    await page.addInitScript(install_audio_probe, 0);
  });

async function download(page: Page) {
  const begun = page.waitForEvent('download');
  await button(page, 'Download MIDI').click();
  const file = await begun;
  const text = await read_text(await file.createReadStream());
  const piece: RawMidi = JSON.parse(text);
  return { name: file.suggestedFilename(), text, piece, notes: piece.tracks.flatMap(({ notes }) => notes) };
}

test('a painted piece is downloaded, imported and edited, and keeps what the simple mode hides', async () => {
  await using opened = await open_as_visitor(midi_project([]));
  const { page, problems } = opened;
  await open_midi_panel(page);
  await add_midi(page, 'Create');
  let roll = await piano_roll(page);
  await button(page, 'Add').click();
  await notice(page, 'Blank MIDI cannot be added');
  await roll.double_click(100, 323);
  await roll.move(220, 493);
  await page.mouse.down();
  await roll.move(300, 493, 8);
  // The button is let go in another window.
  await page.locator('#canvas').dispatchEvent('pointermove', { isPrimary: true, buttons: 0 });
  await roll.move(700, 493);
  await page.mouse.up();
  await roll.click(500, 323);
  for (const keys of ['Control+z', 'Control+Shift+z', 'Control+z']) await page.keyboard.press(keys);
  const first = await download(page);
  expect(first.name).toBe('MIDI音乐.vxmid');
  expect(Object.keys(first.piece)).toEqual(['header', 'tracks', 'duration', 'inst', 'obb', 'mode']);
  expect(first.notes).toEqual([
    { name: 'A4', time: 0.5, duration: 0.25 },
    { name: 'C4', time: 1.25, duration: 0.75 },
  ]);
  await page.locator('.midi-close').click();
  await page.locator('.ZUI-dialog-warning-dialog').getByRole('button', { name: 'Close' }).click();

  await import_midi(page, first.text);
  await button(page, 'Edit: MIDI音乐').click();
  roll = await piano_roll(page);
  expect((await download(page)).text).toBe(first.text);

  await roll.click(100, 323, 'right');
  await page.getByRole('menuitem', { name: 'Copy' }).click();
  await roll.click(500, 323);
  await roll.move(20, 289);
  await page.keyboard.press('Control+v');
  await roll.click(20, 289);
  const tempo = page.getByRole('textbox', { name: 'Tempo' });
  for (const typed of ['3x00', '']) {
    await tempo.fill(typed);
    await tempo.press('Enter');
    expect(await tempo.inputValue()).toBe('240');
  }
  await button(page, 'Backing').click();
  await button(page, 'Funk').click();
  await tempo.fill('１００');
  await button(page, 'Mode').click();
  await button(page, 'Improvisation').click();
  await button(page, 'Add').click();

  await button(page, 'Edit: MIDI音乐').click();
  const { piece, notes } = await download(page);
  expect(piece).toMatchObject({ obb: 'funk_mid_low', mode: 1, header: { tempos: [{ bpm: 100 }] } });
  expect(notes.map(({ name }) => name)).toEqual(['B4', 'A4', 'A4', 'C4']);
  roll = await piano_roll(page);
  await roll.move(500, 200);
  for (const columns of ['64', '80']) {
    await page.mouse.wheel(9000, 0);
    await page.locator('.section-bar').getByText(columns, { exact: true }).waitFor();
  }

  // Held beyond the edge, the anchor goes along to where the grid is new.
  await roll.move(900, -12);
  await page.mouse.down();
  await roll.move(1325, -12);
  await page.locator('.section-bar').getByText('128', { exact: true }).waitFor();
  await page.mouse.up();
  await at_rest(page);
  const anchor = await page.locator('#section-anchor').boundingBox();
  expect(Math.abs((anchor?.x ?? 0) - 1340)).toBeLessThan(80);
  expect(problems).toEqual([]);
});

test('the piece plays from the anchor, and a press on the grid only stops it, or closes a popup', async () => {
  const tune = piece_of([
    { name: 'C6', time: 0, duration: 4 },
    { name: 'A4', time: 4, duration: 200 },
  ]);
  // As in older pieces.
  tune.header.name = 'vlmo-midi_tune?obb=__NONE__&inst=game';
  await using opened = await open_as_visitor(midi_project([], { tune }));
  const { page, problems } = opened;
  await open_midi_panel(page);
  await button(page, 'Edit: tune').click();
  const roll = await piano_roll(page);
  await roll.click(145, -12);
  await button(page, 'Play').click();
  const first_pitch = await page.waitForFunction(() => [1050, 450].find((hertz) => hertz === audio_probe.pitch()));
  expect(await first_pitch.jsonValue()).toBe(450);
  await roll.click(500, 100);
  await button(page, 'Play').waitFor();
  await hear(page, 0);
  await button(page, 'Mode').click();
  await roll.click(500, 100);
  await page.locator('.midi-popup').waitFor({ state: 'detached' });
  await page.getByRole('dialog').getByRole('button', { name: 'Help' }).click();
  await roll.click(500, 100);
  await page.locator('.bubbles.shown').waitFor({ state: 'detached' });
  expect(await download(page)).toMatchObject({ name: 'tune.vxmid', notes: { length: 2 } });
  expect(await can_leave(page)).toBe(true);

  // What is pasted near the end makes the grid longer.
  await roll.click(500, 323, 'right');
  await page.getByRole('menuitem', { name: 'Copy' }).click();
  await roll.move(500, 323);
  await page.mouse.wheel(4000, 0);
  await page.waitForFunction(() => document.getElementById('midi-container')?.scrollLeft === 4000);
  await page.keyboard.press('Control+v');
  await roll.click(900, 323);
  await page.locator('.section-bar').getByText('224', { exact: true }).waitFor();
  expect(await can_leave(page)).toBe(false);

  await page.getByRole('dialog').getByRole('button', { name: 'Help' }).click();
  await button(page, 'Examples').click();
  await page.locator('.midi-docs .active', { hasText: 'MIDI Examples' }).waitFor();

  // An example that comes when the user has gone on composing replaces nothing.
  const request = new Promise<Route>((resolve) => page.route('**/docs/demo/*', resolve));
  await page.getByRole('region', { name: 'Little Knight' }).getByRole('button').click();
  await page.locator('.ZUI-dialog-warning-dialog').getByRole('button', { name: 'Add', exact: true }).click();
  const late = await request;
  await page.keyboard.press('Escape');
  await page.locator('.midi-docs').waitFor({ state: 'detached' });
  await roll.click(500, 100);
  const { notes } = await download(page);
  const answer = page.waitForResponse('**/docs/demo/*');
  await late.continue();
  await (await answer).finished();
  await at_rest(page);
  expect((await download(page)).notes).toEqual(notes);
  expect(problems).toEqual([]);
});

test('two fingers scroll the grid, and the note that the first has moved goes back', async () => {
  const tune = piece_of([{ name: 'A4', time: 8, duration: 1 }]);
  await using opened = await open_as_visitor(midi_project([], { tune }));
  const { page } = opened;
  await open_midi_panel(page);
  await button(page, 'Edit: tune').click();
  await piano_roll(page);
  const canvas = (await page.locator('#canvas').boundingBox()) as DOMRect;
  const session = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: number[]) => {
    const touchPoints = places.map((x, id) => ({ id, x: canvas.x + x, y: canvas.y + 323 }));
    return session.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  await touch('touchStart', 300);
  for (const x of [340, 400]) await touch('touchMove', x);
  await touch('touchStart', 400, 500);
  for (const x of [350, 300]) await touch('touchMove', x, x + 100);
  await page.waitForFunction(() => document.getElementById('midi-container')?.scrollLeft === 100);
  await touch('touchEnd');
  expect((await download(page)).notes).toEqual([{ name: 'A4', time: 2, duration: 0.25 }]);
  expect(await can_leave(page)).toBe(true);
  await page.locator('.midi-close').click();
  await page.locator('#canvas').waitFor({ state: 'detached' });
});

test('a first visit leads through the help to an example, which the block that asked for it gets', async () => {
  const play = block('play_midimusic', { midimusic: block('get_midis', { midimusic_id: 'tune' }) });
  const tune = piece_of([{ name: 'C4', time: 0, duration: 1 }]);
  await using opened = await open_project(midi_project([[play]], { tune }));
  const { page, problems } = opened;
  const workspace = page.locator('.injectionDiv').first();
  await page.getByText('Cat', { exact: true }).first().click();
  await at_rest(page);
  // The field's own rectangle lies over its text.
  await workspace.getByText('tune', { exact: true }).first().click({ force: true });
  await page.locator('.block-menu-entry').first().click();
  await button(page, "Let's go").click();
  await page.getByRole('region', { name: 'Little Knight' }).getByRole('button').click();
  await page.waitForFunction(() => localStorage.getItem('has_visited_midi_guide') === 'true');
  expect((await download(page)).piece).toMatchObject({ obb: 'rock_mid_high', header: { tempos: [{ bpm: 150 }] } });
  await button(page, 'Add').click();
  await workspace.getByText('MIDI Music', { exact: true }).first().waitFor();
  expect(problems).toEqual([]);
});
