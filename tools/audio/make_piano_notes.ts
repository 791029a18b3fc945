/** Renders the 88 piano keys of the note blocks: 1.mp3 is A0, 88.mp3 is C8. */
import { write_mp3 } from './mp3.ts';
import { fade_out, level, to_mono, trim_silence } from './samples.ts';
import { load_sound_font, render } from './sound_font.ts';

const FOLDER = 'resources/offline/tavlon/midi/piano';
const LOWEST_KEY = 21;
const SECONDS = 2.5;

const font = load_sound_font();
for (let number = 1; number <= 88; number++) {
  const notes = [{ key: LOWEST_KEY + number - 1, start: 0, duration: SECONDS }];
  const note = trim_silence(to_mono(await render(font, [{ program: 0, notes }], SECONDS)));
  await write_mp3(`${FOLDER}/${number}.mp3`, [level(fade_out(note, 0.6), 0.12)], 6);
}
