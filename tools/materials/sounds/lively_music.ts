/** Music for games. Each piece has a first half, and a second that leads back to it. */
import type { Names } from '../catalogue.ts';
import type { Piece } from './arrangement.ts';

export const lively_music: (Piece & { names: Names })[] = [
  {
    names: { zh: '阳光散步', tw: '陽光散步', en: 'Sunny Walk' },
    tempo: 120,
    beats: 4,
    swing: 0.1,
    room: 0.4,
    chords: 'C | G | Am | F | C | G | F G | C | F | G | Em | Am | F | C | Dm7 | G',
    tune: `E5 - G5 E5 C5 - D5 E5 | D5 - B4 - G4 - . . | C5 - E5 C5 A4 - B4 C5 | A4 - - - . . C5 D5 |
      E5 - G5 E5 C5 - E5 G5 | B5 - A5 G5 D5 - . . | A5 - F5 - G5 - D5 - | C5 - - - . . . . |
      A5 - - G5 F5 - A5 - | G5 - - F5 D5 - G5 - | E5 - G5 - B5 - G5 - | A5 - - - E5 - . . |
      F5 - A5 - C6 - A5 - | G5 - E5 - C5 - E5 - | F5 - E5 - D5 - C5 - | D5 - - - . . C5 D5`,
    parts: [
      { instrument: 'ocarina', level: 0, hold: 0.85 },
      { instrument: 'glockenspiel', level: -9, pan: 0.4, bars: [8, 16] },
      { instrument: 'nylon_guitar', pattern: 'c - c c . c c -', from: 'G3', level: -4, pan: -0.4 },
      { instrument: 'upright_bass', pattern: '1 - . . 1 - 5 .', from: 'E2', level: -4 },
      { drums: { kick: 'X...x...', rim: '..X...X.', shaker: 'XxXxXxXx' }, level: -9, pan: 0.15 },
    ],
  },
  {
    names: { zh: '像素冒险', tw: '像素冒險', en: 'Pixel Adventure' },
    tempo: 144,
    beats: 4,
    room: 0.15,
    chords: 'G | G | F | C | G | Em | Am D | G | C | D | Bm | Em | C | D | Eb | F',
    tune: `G4 . B4 D5 . G5 . D5 | E5 D5 B4 . D5 - - . | F4 . A4 C5 . F5 . C5 | E5 D5 C5 . G4 - - . |
      G4 . B4 D5 . G5 . A5 | B5 - G5 . E5 - G5 . | A5 . E5 C5 D5 . F#5 A5 | G5 - - . . . D5 . |
      E5 - - G5 - - E5 . | F#5 - - A5 - - F#5 . | D5 . F#5 . B5 - A5 F#5 | G5 - E5 . B4 - . . |
      C5 E5 G5 . C6 - G5 . | A5 - F#5 . D5 - A5 . | G5 - - Eb5 Bb4 - G5 . | A5 - - F5 C5 - A4 .`,
    parts: [
      { instrument: 'square_lead', level: 0, hold: 0.8 },
      { instrument: 'square_lead', pattern: '1 5 8 5 3 5 8 5', from: 'F3', level: -10, pan: 0.5, hold: 0.5 },
      {
        instrument: 'saw_lead',
        pattern: '. c . c . c . c',
        from: 'A3',
        level: -11,
        pan: -0.5,
        hold: 0.5,
        bars: [8, 16],
      },
      { instrument: 'synth_bass', pattern: '1 . 1 8 1 . 5 8', from: 'C2', level: -4, hold: 0.75 },
      { drums: { kick: 'X..xX...', snare: '..X...X.|..X...X.|..X...X.|..X..xXx', hi_hat: 'XxXxXxXx' }, level: -6 },
    ],
  },
  {
    names: { zh: '极速赛车', tw: '極速賽車', en: 'Speed Race' },
    tempo: 156,
    beats: 4,
    room: 0.25,
    chords: 'Em | Em | C | D | Em | Em | C | B | G | D | Am | Em | C | G | Am | B',
    tune: `E5 - - B4 - - E5 F#5 | G5 - F#5 - E5 - B4 - | C5 - - E5 - - G5 - | F#5 - - - D5 - A4 - |
      E5 - - B4 - - E5 F#5 | G5 - A5 - B5 - G5 - | E5 - - G5 - - E5 - | F#5 - - - - - . . |
      B5 - - - G5 - B5 - | A5 - - F#5 - - D5 - | E5 - - A5 - - C6 - | B5 - - - G5 - . . |
      G5 - - E5 - - G5 A5 | B5 - - G5 - - D5 - | C5 - E5 - A5 - G5 - | F#5 - - - D#5 - B4 -`,
    parts: [
      { instrument: 'saw_lead', level: 0, octave: -1 },
      { instrument: 'square_lead', level: -8, pan: 0.3, bars: [8, 16] },
      { instrument: 'rock_guitar', pattern: '1 1 1 5 1 1 8 5', from: 'E2', level: -7, pan: -0.5, hold: 0.6 },
      { instrument: 'strings', pattern: 'c', from: 'G3', level: -9, pan: 0.5, bars: [8, 16] },
      { instrument: 'electric_bass', pattern: '1 1 1 1 1 1 1 1', from: 'A1', level: -4, hold: 0.8 },
      {
        drums: {
          kick: 'X...XX..',
          snare: '..X...X.|..X...X.|..X...X.|..X.xxXX',
          hi_hat: 'XxXxXxXx',
          crash: 'x|.|.|.|.|.|.|.',
        },
        level: -3,
      },
    ],
  },
  {
    names: { zh: '大战魔王', tw: '大戰魔王', en: 'Boss Battle' },
    tempo: 138,
    beats: 4,
    room: 0.45,
    chords: 'Dm | Dm | Bb | C | Dm | Dm | Gm | A | Gm | Dm | Bb | F | Gm | Dm | Bb | A',
    tune: `D4 - - A4 - - G4 A4 | F4 - - - D4 - . . | D4 - - Bb4 - - A4 Bb4 | G4 - - - E4 - . . |
      D4 - - A4 - - D5 E5 | F5 - - E5 D5 - A4 - | Bb4 - - D5 - - Bb4 - | A4 - - - - - . . |
      G4 - Bb4 - D5 - - - | F5 - - E5 D5 - A4 - | Bb4 - D5 - F5 - - - | F5 - - E5 C5 - A4 - |
      G5 - - F5 D5 - Bb4 - | F5 - - E5 D5 - A4 - | D5 - - - F5 - D5 - | E5 - - - C#5 - A4 -`,
    parts: [
      { instrument: 'brass', level: 0 },
      { instrument: 'horn', level: -5, octave: -1, pan: -0.3, bars: [8, 16] },
      { instrument: 'strings', pattern: '1 1 5 1 1 5 8 5', from: 'A2', level: -4, pan: 0.4, hold: 0.6 },
      { instrument: 'piano', pattern: '1 . . 1 . . 1 .', from: 'G1', level: -6, pan: -0.2 },
      { instrument: 'timpani', pattern: '1 . . . | 1 . . . . . 1 1', from: 'F2', level: -8 },
      {
        drums: { kick: 'X..X..X.', snare: '..x.X..x|..x.X.xx', low_tom: 'x..x..x.', crash: 'x|.|.|.|.|.|.|.' },
        level: -6,
      },
    ],
  },
  {
    names: { zh: '海滩派对', tw: '海灘派對', en: 'Beach Party' },
    tempo: 126,
    beats: 4,
    room: 0.3,
    chords: 'F | Bb | C | F | F | Bb | C7 | F | Bb | F | C | F | Bb | F | Gm | C7',
    tune: `A4 C5 . F5 . C5 A4 . | Bb4 D5 . F5 . D5 Bb4 . | C5 . E5 G5 . E5 D5 C5 | A4 - . C5 - - . . |
      A4 C5 . F5 . A5 G5 F5 | D5 . F5 D5 . Bb4 D5 . | E5 . G5 E5 . C5 D5 E5 | F5 - . F5 - - . . |
      F5 F5 . D5 . F5 G5 . | A5 - . F5 . C5 - . | G5 G5 . E5 . C5 D5 E5 | F5 - . A5 - - . . |
      Bb5 Bb5 . F5 . D5 F5 . | A5 - . F5 . C5 - . | D5 . G5 D5 . Bb4 D5 . | C5 - . G4 . Bb4 - .`,
    parts: [
      { instrument: 'steel_drums', level: 0 },
      { instrument: 'marimba', level: -7, octave: -1, pan: 0.4, bars: [8, 16] },
      { instrument: 'clean_guitar', pattern: '. c . c . c . c', from: 'A3', level: -7, pan: -0.5, hold: 0.5 },
      { instrument: 'electric_bass', pattern: '1 - . 3 5 - 1 .', from: 'Bb1', level: -4 },
      {
        drums: {
          kick: 'X...X...',
          rim: '...X..X.',
          shaker: 'XxxxXxxxXxxxXxxx',
          high_conga: '..x....x',
          low_conga: '.....x..',
        },
        level: -6,
        pan: 0.1,
      },
    ],
  },
  {
    names: { zh: '勇士进行曲', tw: '勇士進行曲', en: 'March of the Brave' },
    tempo: 116,
    beats: 4,
    room: 0.45,
    chords: 'Bb | Bb | Eb | F | Bb | Gm | Cm F | Bb | Eb | Bb | F | Gm | Eb | Bb | C | F',
    tune: `Bb4 - F4 Bb4 D5 - Bb4 - | F5 - - D5 Bb4 - D5 - | Eb5 - G5 - Eb5 D5 Eb5 - | C5 - - - F4 - . . |
      Bb4 - F4 Bb4 D5 - F5 - | G5 - - F5 D5 - Bb4 - | Eb5 - C5 - F5 - A4 - | Bb4 - - - - - . . |
      G4 - - Bb4 Eb5 - - - | D5 - - C5 Bb4 - F4 - | A4 - - C5 F5 - Eb5 - | D5 - - - Bb4 - . . |
      G4 - Bb4 - Eb5 - G5 - | F5 - - D5 Bb4 - D5 - | E5 - - D5 C5 - E5 - | F5 - C5 - A4 - F4 -`,
    parts: [
      { instrument: 'trumpet', level: 0, hold: 0.85, bars: [0, 8] },
      { instrument: 'strings', level: -1, bars: [8, 16] },
      { instrument: 'flute', level: -5, octave: 1, pan: 0.3, bars: [8, 16] },
      { instrument: 'horn', pattern: '. c . c', from: 'F3', level: -6, pan: -0.4, hold: 0.6 },
      { instrument: 'tuba', pattern: '1 . 1 . | 1 . 1 5', from: 'Bb1', level: -5, hold: 0.7 },
      {
        drums: { kick: 'X.X.', snare: 'X.xxX.x.X.xxX.x.|X.xxX.x.XxxxX...', crash: 'x|.|.|.|.|.|.|.' },
        level: -9,
        pan: 0.2,
      },
    ],
  },
  {
    names: { zh: '跳舞时间', tw: '跳舞時間', en: 'Dance Time' },
    tempo: 120,
    beats: 4,
    room: 0.3,
    chords: 'Am7 | Dm7 | G | Cmaj7 | Am7 | Dm7 | Em7 | Am7 | F | G | Em7 | Am7 | Dm7 | G | F | Em7',
    tune: `. E5 . E5 G5 E5 . C5 | D5 - . A4 C5 D5 . . | . D5 . D5 G5 D5 . B4 | E5 - . G4 B4 - . . |
      . E5 . E5 G5 A5 . G5 | F5 - . D5 F5 A5 . . | G5 - E5 . D5 . B4 . | A4 - - . . . . . |
      A5 - - G5 - - F5 - | G5 - - D5 - - B4 - | G5 - - E5 - - D5 - | E5 - - C5 - - A4 - |
      F5 - - A5 - - C6 - | B5 - - G5 - - D5 - | C5 - F5 - A5 - F5 - | G5 - E5 - B4 - . .`,
    parts: [
      { instrument: 'square_lead', level: -1, hold: 0.7, bars: [0, 8] },
      { instrument: 'strings', level: -1, bars: [8, 16] },
      { instrument: 'vibraphone', level: -4, pan: 0.3 },
      { instrument: 'electric_piano', pattern: 'c - . c - . c .', from: 'G3', level: -5, pan: -0.4 },
      { instrument: 'electric_bass', pattern: '1 8 1 8 1 8 1 8', from: 'G1', level: -3, hold: 0.7 },
      { drums: { kick: 'XXXX', clap: '.X.X', hi_hat: 'x.x.x.x.', open_hat: '.x.x.x.x' }, level: -4 },
    ],
  },
  {
    names: { zh: '欢乐过年', tw: '歡樂過年', en: 'Happy New Year' },
    tempo: 124,
    beats: 4,
    room: 0.4,
    chords: 'D | D | Bm | Asus | D | G | Asus | D | Bm | Bm | G | D | Em7 | Bm | G | Asus',
    tune: `A5 - A5 B5 A5 F#5 D5 E5 | F#5 - A5 - F#5 - . . | B4 D5 F#5 - F#5 E5 D5 B4 | E5 - - - A4 - . . |
      A5 - A5 B5 D6 B5 A5 F#5 | B5 - D6 B5 D5 - . . | E5 F#5 A5 - E5 F#5 E5 B4 | D5 - - - . . . . |
      F#5 - - A5 B5 - - - | D6 - B5 A5 F#5 - - - | D5 - - E5 B5 - A5 B5 | A5 - F#5 - D5 - . . |
      E5 - E5 F#5 B5 - A5 - | F#5 - F#5 A5 D5 - B4 - | D5 E5 D5 B4 D5 - B5 - | A5 - - - E5 - . .`,
    parts: [
      { instrument: 'flute', level: 0 },
      { instrument: 'koto', level: -4, octave: -1, pan: 0.35 },
      { instrument: 'harp', pattern: '1 5 8 5 1 5 8 5', from: 'G2', level: -7, pan: -0.45 },
      { instrument: 'upright_bass', pattern: '1 . 0 .', from: 'B1', level: -6 },
      {
        drums: { low_tom: 'X.xxX...|X.xxX.X.', high_block: '.x...x.x', low_block: '...x....', china: 'x|.|.|.' },
        level: -7,
      },
    ],
  },
  {
    names: { zh: '旋转木马', tw: '旋轉木馬', en: 'Merry-Go-Round' },
    tempo: 168,
    beats: 3,
    room: 0.35,
    chords: `G | G | G | D7 | D7 | D7 | D7 | G | G | G7 | C | Am | G | D7 | G | G |
      C | C | G | G | A7 | A7 | D | D7`,
    tune: `D5 - B4 | G4 B4 D5 | G5 - F#5 | F#5 - - | C5 - A4 | F#4 A4 C5 | F#5 - E5 | D5 - - |
      D5 - B4 | D5 G5 B5 | C6 - G5 | E5 - A5 | G5 D5 B4 | C5 A5 F#5 | G5 - - | . G5 F5 |
      E5 - G5 | E5 - C5 | D5 - G5 | D5 - B4 | C#5 E5 A5 | G5 - E5 | F#5 - A5 | F#5 - E5`,
    parts: [
      { instrument: 'accordion', level: 0, hold: 0.85 },
      { instrument: 'glockenspiel', level: -8, pan: 0.4, bars: [8, 24] },
      { instrument: 'pizzicato', pattern: '. c c', from: 'G3', level: -5, pan: -0.4 },
      { instrument: 'tuba', pattern: '1 . . | 0 . .', from: 'D2', level: -6, hold: 1.1 },
      { drums: { kick: 'x..', tambourine: '.xx', triangle: 'X..|...' }, level: -13, pan: 0.2 },
    ],
  },
];
