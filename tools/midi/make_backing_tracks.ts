/** Renders each backing style at five tempos: four bars in C major, so that every row of the painter fits. */
import { getObbBySpeed, type OBB_STYLES, OBB_TAIL, OBB_TEMPOS } from '#features/midi/piece.ts';
import { amplify, type Samples, to_mono } from '../audio/samples.ts';
import { load_sound_font } from '../audio/sound_font.ts';
import { type Piece, render_piece } from '../materials/sounds/arrangement.ts';
import { write_gapless_mp3 } from '../materials/sounds/gapless_mp3.ts';
import { master } from '../materials/sounds/mastering.ts';
import { sample_count } from '../materials/sounds/signal.ts';
import { MIDI_FOLDER } from './folder.ts';

/** Keeps the band behind the child's tune. */
const GAIN = 0.55;

const styles: Record<(typeof OBB_STYLES)[number], Pick<Piece, 'chords' | 'parts' | 'swing'>> = {
  funk: {
    chords: 'Am7 | Am7 | Dm7 | G7',
    parts: [
      { instrument: 'electric_bass', pattern: '1 - . 8 . . 1 . . 1 7 . 5 . 7 8', from: 'E1', level: -1, hold: 0.7 },
      { instrument: 'clean_guitar', pattern: '. . c . c c . c . . c . c . c c', from: 'G3', level: -6, hold: 0.4 },
      {
        instrument: 'brass',
        pattern: 'c . . c . . . . . . . . . . . . | . . . . . . . c',
        from: 'C4',
        level: -8,
        hold: 0.6,
      },
      {
        drums: {
          kick: 'X..x..X...X..x..',
          snare: '....X..x.x..X..x',
          hi_hat: 'XxXxXxXxXxXxXx.x',
          open_hat: '.......x',
        },
        level: 0,
      },
    ],
  },
  jazz: {
    chords: 'Cmaj7 | Am7 | Dm7 | G7',
    swing: 0.16,
    parts: [
      { instrument: 'upright_bass', pattern: '1 3 5 3 | 1 5 8 5', from: 'E1', level: -1 },
      { instrument: 'piano', pattern: 'c - . c . . . . | . c - . . c . .', from: 'E3', level: -4 },
      { drums: { ride: 'X.XxX.Xx', hi_hat: '..x...x.', kick: 'x...x...', rim: '........|.....x..' }, level: -4 },
    ],
  },
  latin: {
    chords: 'C | F | G | F G',
    parts: [
      { instrument: 'upright_bass', pattern: '1 - - 5 - - 8 -', from: 'E1', level: -2 },
      { instrument: 'piano', pattern: 'c . c c . c . c | . c . c . c c .', from: 'G3', level: -5, hold: 0.7 },
      {
        drums: {
          high_block: 'X..X..X.|..X.X...',
          high_conga: 'x.Xx.x..',
          low_conga: '......XX',
          shaker: 'XxxxXxxxXxxxXxxx',
        },
        level: -2,
      },
    ],
  },
  dance: {
    chords: 'Am | F | C | G',
    parts: [
      { instrument: 'synth_bass', pattern: '. 1 . 1 . 1 . 8', from: 'E1', level: -2, hold: 0.8 },
      { instrument: 'saw_lead', pattern: 'c . . c . . c . . . c . . c . .', from: 'A3', level: -9 },
      { instrument: 'warm_pad', pattern: 'c', from: 'E3', level: -10 },
      { drums: { kick: 'XXXX', clap: '.X.X', open_hat: '.x.x.x.x', hi_hat: 'x...x...x...x..x' }, level: 0 },
    ],
  },
  hiphop: {
    chords: 'Am7 | Em7 | Fmaj7 | Em7',
    parts: [
      { instrument: 'synth_bass', pattern: '1 - - - - - . 1 . . 1 - - - . .', from: 'D1', level: -2 },
      { instrument: 'electric_piano', pattern: 'c - - c - - . .', from: 'G3', level: -6 },
      {
        drums: { kick: 'X......x..X.....|X.x....x..X..x..', snare: '.X.X', clap: '.x.x', hi_hat: 'X.x.X.x.X.x.X.xx' },
        level: 0,
      },
    ],
  },
  rock: {
    chords: 'C | G | Am | F',
    parts: [
      { instrument: 'electric_bass', pattern: '1 1 1 1 1 1 1 5', from: 'E1', level: -3, hold: 0.8 },
      { instrument: 'rock_guitar', pattern: '1 - 1 1 - 1 1 1', from: 'E2', level: -6 },
      { instrument: 'rock_guitar', pattern: '5 - 5 5 - 5 5 5', from: 'E2', level: -7 },
      { drums: { kick: 'X...Xx..', snare: '.X.X|.X.X|.X.X|..X..xXX', hi_hat: 'XxXxXxXx', crash: 'x|.|.|.' }, level: 0 },
    ],
  },
};

const font = load_sound_font();
for (const [style, band] of Object.entries(styles)) {
  for (const tempo of Object.values(OBB_TEMPOS)) {
    const channels = await render_piece(font, { ...band, tempo, beats: 4, room: 0.15, tune: '. | . | . | .' });
    const [loop = new Float32Array()] = master([to_mono(channels as [Samples, Samples])]);
    const track = Float32Array.from(
      { length: loop.length + sample_count(OBB_TAIL) },
      (_, at) => loop[at % loop.length] ?? 0,
    );
    await write_gapless_mp3(`${MIDI_FOLDER}/obb/v1/${getObbBySpeed(style, tempo)}.mp3`, [amplify(track, GAIN)]);
  }
}
