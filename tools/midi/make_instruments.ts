/** Renders the 22 notes of each instrument of the MIDI pieces, equally loud. */
import { key_of, NOTES } from '#features/midi/piece.ts';
import { amplify, fade_out, peak_of, to_mono, trim_silence } from '../audio/samples.ts';
import { load_sound_font, render } from '../audio/sound_font.ts';
import { write_gapless_mp3 } from '../materials/sounds/gapless_mp3.ts';
import { PROGRAMS } from '../materials/sounds/instruments.ts';
import { from_decibels, momentary_loudness } from '../materials/sounds/mastering.ts';
import { MIDI_FOLDER } from './folder.ts';

/** In LUFS: leaves room for chords over a backing track. */
const LOUDNESS = -19;
const KALIMBA = 108;
/** General MIDI drums for the rows, from the deepest up. */
const DRUM_KEYS = [35, 36, 41, 43, 45, 47, 48, 50, 38, 40, 39, 37, 64, 63, 62, 56, 42, 46, 54, 70, 51, 49];

const instruments = {
  piano: { program: PROGRAMS.piano, seconds: 3 },
  guitar: { program: PROGRAMS.steel_guitar, seconds: 3 },
  electric: { program: PROGRAMS.saw_lead, seconds: 4 },
  game: { program: PROGRAMS.square_lead, seconds: 4 },
  dream: { program: PROGRAMS.music_box, seconds: 2.5 },
  joker: { program: KALIMBA, seconds: 1.5 },
  beat: { program: 0, seconds: 0.8 },
};

const font = load_sound_font();
for (const [name, { program, seconds }] of Object.entries(instruments)) {
  const is_drums = name === 'beat';
  for (const [index, note] of NOTES.entries()) {
    const notes = [{ key: (is_drums && DRUM_KEYS[index]) || key_of(note), start: 0, duration: seconds }];
    const played = to_mono(await render(font, [{ program, is_drums, notes }], seconds));
    const sample = fade_out(trim_silence(played), seconds / 6);
    const [loudest = 0] = momentary_loudness([sample]);
    const gain = Math.min(from_decibels(LOUDNESS - loudest), 0.9 / peak_of(sample));
    await write_gapless_mp3(`${MIDI_FOLDER}/soundfont/${name}/${note}.mp3`, [amplify(sample, gain)]);
  }
}
