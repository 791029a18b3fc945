/** Renders the sounds of the material library and lists them in its catalogue. See README.md. */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { fade_out, SAMPLE_RATE, type Samples, to_mono, trim_silence } from '../../audio/samples.ts';
import { load_sound_font, render, type Track } from '../../audio/sound_font.ts';
import { type CatalogueEntry, file_name_of, MATERIALS_FOLDER, type Names, write_catalogue } from '../catalogue.ts';
import { render_piece } from './arrangement.ts';
import { calm_music } from './calm_music.ts';
import { computed_world_effects, game_effects } from './computed_effects.ts';
import { write_gapless_mp3 } from './gapless_mp3.ts';
import { DRUMS, type Drum, type Instrument, PROGRAMS } from './instruments.ts';
import { lively_music } from './lively_music.ts';
import { master } from './mastering.ts';
import { keys_of_notes, read_steps } from './notation.ts';
import { game_phrases, instrument_phrases, type Phrase, recordings } from './sampled_effects.ts';
import { mix, reverb, shape } from './signal.ts';

const [gs_font_path] = process.argv.slice(2);
if (!gs_font_path) throw new Error('Give the path of FluidR3_GS.sf2.');
const font = load_sound_font();
const gs_font = load_sound_font(gs_font_path);

/**
 * Reads each line of the phrase as one bar, so a step's start and length are fractions that
 * `seconds` turns into time. `hold` stretches only the duration, never the start. In Doorbell, "E5
 * C5 - -" with 1.6 s and a hold of 1.3, E5 sounds for 0.25 * 1.6 * 1.3 = 0.52 s, though C5 already
 * enters at 0.4 s.
 */
async function play_phrase({ seconds, lines, hold = 0.95 }: Phrase) {
  const tracks = Object.entries(lines).map(([instrument, line]): Track => {
    const is_drums = instrument === 'drums';
    const notes = read_steps(line).flatMap(({ word, start, length }) => {
      const keys = is_drums ? word.split('+').map((drum) => DRUMS[drum as Drum]) : keys_of_notes(word);
      // A roll swells.
      const velocity = is_drums ? Math.round(60 + 55 * start) : 100;
      return keys.map((key) => ({ key, velocity, start: start * seconds, duration: length * seconds * hold }));
    });
    return { program: is_drums ? 0 : PROGRAMS[instrument as Instrument], is_drums, notes };
  });
  // The two extra seconds give held notes and the echo room to die away, because `reverb` returns
  // no more samples than it is given.
  const dry = to_mono(await render(font, tracks, seconds + 2));
  return fade_out(mix([dry], [reverb(dry), 0, 0.3]), 1);
}

/**
 * Strikes share `seconds` between them: Footsteps puts 5 into 2.2 s, so one starts every 0.44 s
 * and the closing fade gets a quarter of that, 0.11 s.
 */
async function play_recording({ program, bank, seconds, strikes = 1 }: (typeof recordings)[number]) {
  const duration = seconds / strikes;
  const notes = Array.from({ length: strikes }, (_, index) => ({ key: 60, start: index * duration, duration }));
  // Bank 0 is falsy and so picks the default font; other banks need the GS font from the command
  // line.
  return fade_out(to_mono(await render(bank ? gs_font : font, [{ program, bank, notes }], seconds)), duration / 4);
}

/** An effect starts at once, and from zero. */
function trim_effect(samples: Samples) {
  // Trimming has to come first, or the 1 ms ramp would be spent on the silence that is cut away.
  const trimmed = shape(trim_silence(samples, 0.015), (time) => Math.min(time / 0.001, 1));
  return [fade_out(trimmed, 0.01)];
}

/**
 * `master` throws on a silent or empty sound, which ends the run before the catalogue is written.
 * The duration comes from the first channel, in seconds to two decimals.
 */
async function write_sound(names: Names, channels: Samples[]): Promise<CatalogueEntry> {
  const file = `sounds/${file_name_of(names)}.mp3`;
  await write_gapless_mp3(join(MATERIALS_FOLDER, file), master(channels));
  console.log(file);
  return { names, files: [file], duration: Number(((channels[0]?.length ?? 0) / SAMPLE_RATE).toFixed(2)) };
}

/**
 * Wrapping each effect in `play` delays the rendering until the loop below asks for it. The order
 * here is the order of the entries handed to `write_catalogue`.
 */
const effects = [
  ...game_effects.map(({ names, compute }) => ({ names, play: compute })),
  ...game_phrases.map((phrase) => ({ names: phrase.names, play: () => play_phrase(phrase) })),
  ...computed_world_effects.map(({ names, compute }) => ({ names, play: compute })),
  ...recordings.map((recording) => ({ names: recording.names, play: () => play_recording(recording) })),
  ...instrument_phrases.map((phrase) => ({ names: phrase.names, play: () => play_phrase(phrase) })),
];

// Sounds that were renamed or dropped would otherwise leave their old files behind. `force` lets
// the first run pass, when there is no folder yet.
rmSync(join(MATERIALS_FOLDER, 'sounds'), { recursive: true, force: true });
const [SOUND_EFFECT, MUSIC]: [CatalogueEntry[], CatalogueEntry[]] = [[], []];
// Effects are trimmed to a single channel, while the pieces below keep their silences and channels
// as `render_piece` returns them.
for (const { names, play } of effects) SOUND_EFFECT.push(await write_sound(names, trim_effect(await play())));
for (const piece of [...lively_music, ...calm_music])
  MUSIC.push(await write_sound(piece.names, await render_piece(font, piece)));
write_catalogue('AUDIO', { SOUND_EFFECT, MUSIC });
