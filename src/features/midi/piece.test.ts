/*
 * Checks the way of a piece between seconds, steps and files: parsing to the grid, building from
 * painter notes, and reading back both file kinds. Broken or foreign input is covered at the end.
 */
import { expect, test } from 'vitest';
import { output_midi_file_in_Uint8Array, parse_midi_file } from './midi_file.ts';
import { build_piece, getObbBySpeed, NO_OBB, notes_at, parse, parse_to_raw, type RawMidi } from './piece.ts';
import { read_vxmid, write_vxmid } from './piece_file.ts';

/**
 * read_vxmid returns undefined for a name without this prefix, so the tests of refusal need it to
 * reach parse. At 120 bpm a step lasts 0.25 s.
 */
const header = { name: 'vlmo-midi_Song', tempos: [{ bpm: 120 }] };
/**
 * There is no duration unless more brings one, so parse takes the length from the end of the last
 * note.
 */
const piece = (time: number, duration: number, more: object = {}): RawMidi => ({
  header,
  tracks: [{ notes: [{ name: 'C4', time, duration }] }],
  inst: 'piano',
  obb: 'jazz',
  ...more,
});

// In the last row 2 / 0.25 gives step 8, and 0.01 s rounds to 0 steps but is raised to 1. The end
// is 9, which fills up to 16.
test.each([
  [0.5, 0.75, { time: 2, duration: 3 }, 8],
  [0.125, 0.35, { time: 1, duration: 1 }, 8],
  [0, 0.375, { time: 0, duration: 2 }, 8],
  [2, 0.01, { time: 8, duration: 1 }, 16],
])('a note at %d s that lasts %d s takes whole steps, in whole bars', (time, duration, steps, length) => {
  expect(parse(piece(time, duration))).toMatchObject({ tracks: [{ notes: [steps] }], length });
});

// Each band ends 15 bpm above its recorded tempo, that bound excluded: 134.9 is still the unnamed
// middle band, and 135 is mid_high. Above all bands, high is used.
test.each([
  ['funk', 74.9, 'funk_low'],
  ['funk_high', 100, 'funk_mid_low'],
  ['hiphop_low', 134.9, 'hiphop'],
  ['jazz', 135, 'jazz_mid_high'],
  ['rock', 240, 'rock_high'],
  [NO_OBB, 60, NO_OBB],
])('the backing track %s at %d bpm is %s', (obb, bpm, expected) => {
  expect(getObbBySpeed(obb, bpm)).toBe(expected);
});

// A step is 60 / 110 / 2, rounded to 0.27273 s. Step 280 is far enough in for a small error per
// step to add up. E4 comes first because tracks run from the highest pitch down.
test('a built piece keeps its chords and its steps through a file, at a tempo whose steps are not round', () => {
  const notes = [
    { name: 'E4', time: 280, duration: 1 },
    { name: 'C4', time: 280, duration: 7 },
  ];
  const built = build_piece(notes, { bpm: 110, inst: 'dream', obb: 'funk' }, { name: '100% 好', tempos: [] });
  const read = read_vxmid(write_vxmid(built, 1));
  expect(read).toEqual({ data: built, mode: 1 });
  expect(notes_at(parse(built), 280)).toEqual(notes);
});

// The note covers steps 1 to 4, which fills up to 8, and 8 * 0.27273 is 2.18184. Velocity and
// muted must survive both conversions.
test('a piece goes back to seconds with all that its file says, and lasts whole bars', () => {
  const note = { name: 'C4', time: 0.27273, duration: 0.81819, velocity: 0.5 };
  const raw = {
    ...piece(0, 0),
    header: { name: 'Song', tempos: [{ bpm: 110 }] },
    tracks: [{ notes: [note], muted: true }],
  };
  expect(parse_to_raw(parse(raw))).toEqual({ ...raw, duration: 2.18184 });
});

test('a MIDI file keeps the notes, the tempo, the name, the instrument and the backing track', async () => {
  const notes = [
    { name: 'E4', time: 0, duration: 2 },
    { name: 'F#4', time: 2, duration: 5 },
  ];
  const built = build_piece(notes, { bpm: 100, inst: 'dream', obb: 'funk_mid_low' }, { name: '100% 好', tempos: [] });
  const { data } = await output_midi_file_in_Uint8Array(built);
  expect(String.fromCharCode(...data.subarray(0, 4))).toBe('MThd');
  // The slice gives the bytes a buffer of exactly their own size, whatever buffer the library's
  // array sits in.
  const read = await parse_midi_file(data.slice().buffer);
  // Compared after parsing, where rounding to steps absorbs small differences in time. The tempo
  // is checked through bpm, as the expected header holds only the name.
  expect(parse(read)).toMatchObject({ ...parse(built), header: { name: '100% 好' } });
});

// The limit of 3600 s also holds for a note's end, so a note that starts at 3600 and lasts 1 s is
// refused.
test.each([
  ['without a tempo', piece(0, 1, { header: { ...header, tempos: [] } })],
  ['without tracks', piece(0, 1, { tracks: [] })],
  ['that says it lasts over an hour', piece(0, 1, { duration: 3601 })],
  ['with a note after an hour', piece(3600, 1)],
  ['with a note before its start', piece(-1, 1)],
])('a file %s is refused', (_, broken) => {
  expect(() => read_vxmid(JSON.stringify(broken))).toThrow();
});

test('names that are no instrument or backing track never become a URL', () => {
  // The style before the underscore is known here, but the whole name must match a recording, so
  // it falls back to none.
  const read = read_vxmid(JSON.stringify(piece(0, 1, { inst: '../x', obb: 'rock_../../x' })));
  expect(read).toMatchObject({ data: { inst: 'game', obb: NO_OBB }, mode: 0 });
});
