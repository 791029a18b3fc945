import { expect, test } from 'vitest';
import { write_vxmid } from '#features/midi/piece_file.ts';
import { note_out as note } from '#runtime/testing/program_project.ts';
import { block, text } from '#vorn/testing';
import { notice } from '../../support/browser.ts';
import { button } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';
import { hear, install_audio_probe } from '../sounds/audio_probe.ts';
import { import_midi, midi_project, open_midi_panel, piece_of } from './midi_project.ts';

const open_with_probe = (project: string) =>
  open_project(project, (page) => page.addInitScript(install_audio_probe, 0));

const start = block('start_on_click');
const long_a = piece_of([{ name: 'A4', time: 0, duration: 200 }]);

test('scripts wait for a piece and follow its notes and columns; a broken piece is skipped', async () => {
  const tune = piece_of(
    [
      { name: 'C4', time: 0, duration: 1 },
      { name: 'E4', time: 0, duration: 1 },
      { name: 'G4', time: 5, duration: 1 },
    ],
    { bpm: 80 },
  );
  const until_end = (midimusic: number | string) =>
    block('play_midimusic_till_end', { midimusic: typeof midimusic === 'string' ? text(midimusic) : midimusic });
  const scripts = [
    [start, until_end('broken'), note(text('begun')), until_end(2), note(text('ended'))],
    [start, until_end('tune'), note(text('ended'))],
    [start, note(block('midimusic_column_tag', { midimusic: 2, TYPE: 'note', INDEX: 6 }))],
    [block('on_midimusic_play_columns', { midimusic: 2, column_num: 4, DO: [note(text('four'))] })],
    [block('on_midimusic_play_note', { midimusic: text('any'), note: 10, DO: [note(text('E4'))] })],
  ];
  await using opened = await open_project(midi_project(scripts, { broken: { ...tune, tracks: [] }, tune }));
  const { page, problems } = opened;
  await press_start(page);
  await expect
    .poll(async () => (await read_out(page)).toSorted())
    .toEqual(['12', 'E4', 'begun', 'ended', 'ended', 'four', 'four']);
  expect((await read_out(page)).slice(-3).toSorted()).toEqual(['ended', 'ended', 'four']);
  expect(problems).toEqual([]);
});

test('imported pieces get free names, and are heard at their pitch in the panel and in the program', async () => {
  await using opened = await open_with_probe(midi_project([[start, block('play_midimusic', { midimusic: 1 })]]));
  const { page, problems } = opened;
  await open_midi_panel(page);
  await import_midi(page, write_vxmid({ ...long_a, tracks: [] }, 0));
  await notice(page, 'Import failed');
  for (const name of ['MIDI音乐', 'MIDI音乐-1', 'MIDI音乐-2']) {
    await import_midi(page, write_vxmid(long_a, 0));
    await button(page, `Play: ${name}`).waitFor();
  }

  await button(page, 'Play: MIDI音乐-1').click();
  await hear(page, 450);
  await button(page, 'Delete: MIDI音乐-1').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await hear(page, 0);

  await press_start(page);
  await hear(page, 450);
  await button(page, 'Stop').click();
  await hear(page, 0);
  expect(problems).toEqual([]);
});
