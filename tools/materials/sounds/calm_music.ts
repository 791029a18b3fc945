/** Music for stories and puzzles. */
import type { Names } from '../catalogue.ts';
import type { Piece } from './arrangement.ts';

export const calm_music: (Piece & { names: Names })[] = [
  {
    names: { zh: '动动脑筋', tw: '動動腦筋', en: 'Puzzle Time' },
    tempo: 112,
    beats: 4,
    swing: 0.15,
    room: 0.3,
    chords: 'F | Dm7 | Gm7 | C7 | F | D7 | Gm7 C7 | F | Bb | Bbm | Am7 | Dm7 | G7 | G7 | Gm7 | C7',
    tune: `C5 . A4 C5 . F5 . . | D5 . A4 D5 . F5 . . | G5 F5 D5 Bb4 . D5 . G4 | C5 - . . . G4 A4 Bb4 |
      C5 . A4 C5 . F5 . A5 | F#5 . D5 F#5 . A5 . . | G5 . D5 Bb4 C5 . E5 G5 | F5 - . . . . . . |
      D5 - F5 - D5 Bb4 . . | Db5 - F5 - Db5 Bb4 . . | C5 - E5 - G5 E5 . C5 | D5 - - - . . A4 . |
      B4 - D5 - F5 D5 . . | G5 . F5 . D5 . B4 . | Bb4 D5 . F5 . D5 G5 . | E5 . C5 . . G4 A4 Bb4`,
    parts: [
      { instrument: 'marimba', level: 0 },
      { instrument: 'clarinet', level: -4, octave: -1, pan: 0.3, bars: [8, 14], hold: 0.8 },
      { instrument: 'electric_piano', pattern: '. . c . . . c .', from: 'F3', level: -7, pan: -0.4 },
      { instrument: 'upright_bass', pattern: '1 5 1 3', from: 'Bb1', level: -3, hold: 0.8 },
      { drums: { hi_hat: 'x.Xxx.Xx', rim: '......x.' }, level: -13, pan: 0.3 },
    ],
  },
  {
    names: { zh: '森林的早晨', tw: '森林的早晨', en: 'Forest Morning' },
    tempo: 64,
    beats: 2,
    room: 0.65,
    chords: 'D | G | D | A | Bm | G | Em A | D | G | A | F#m | Bm | G | D | Em7 | A',
    tune: `A4 - D5 F#5 - E5 | D5 - B4 G4 - B4 | A4 - D5 F#5 G5 A5 | E5 - - - - . |
      F#5 - D5 B4 - D5 | G5 - F#5 D5 - B4 | G5 F#5 E5 C#5 D5 E5 | D5 - - - - . |
      B5 - A5 G5 - B5 | A5 - E5 C#5 - E5 | A5 - F#5 C#5 - E5 | F#5 - - D5 - . |
      D5 G5 A5 B5 - G5 | A5 - F#5 D5 - F#5 | G5 - E5 B4 - D5 | C#5 - - - - .`,
    parts: [
      { instrument: 'flute', level: 0 },
      { instrument: 'harp', pattern: '1 5 8 10 8 5', from: 'G2', level: -3, pan: -0.35, hold: 2 },
      { instrument: 'slow_strings', pattern: 'c', from: 'A3', level: -10, pan: 0.4, bars: [8, 16], hold: 1 },
      { instrument: 'upright_bass', pattern: '1 - - . . .', from: 'B1', level: -9 },
    ],
  },
  {
    names: { zh: '海底世界', tw: '海底世界', en: 'Under the Waves' },
    tempo: 108,
    beats: 4,
    room: 0.8,
    chords:
      'Ebmaj7 | Abmaj7 | Ebmaj7 | Abmaj7 | Gm7 | Cm7 | Fm7 | Bb | Abmaj7 | Bb | Gm7 | Cm7 | Fm7 | Gm7 | Abmaj7 | Bbsus',
    tune: `G4 - Bb4 - D5 - - - | C5 - - Eb5 G5 - - - | G5 - F5 - D5 - Bb4 - | C5 - - - - - . . |
      Bb4 - D5 - F5 - - - | Eb5 - - G5 Bb5 - - - | Ab5 - G5 - F5 - C5 - | D5 - - - - - . . |
      Eb5 - - C5 G5 - Eb5 - | F5 - - D5 Bb4 - D5 - | F5 - - D5 Bb5 - G5 - | G5 - - - Eb5 - . . |
      C5 - Eb5 - Ab5 - - G5 | F5 - - - D5 - Bb4 - | C5 - Eb5 - G5 - Eb5 - | F5 - - - - - . .`,
    parts: [
      { instrument: 'vibraphone', level: 0, hold: 1.2 },
      { instrument: 'electric_piano', pattern: '1 5 7 10 7 5 7 5', from: 'C3', level: -5, pan: -0.4, hold: 1.8 },
      { instrument: 'warm_pad', pattern: 'c', from: 'G3', level: -10, pan: 0.4, hold: 1 },
      { instrument: 'celesta', pattern: '. | . . . . 5 7 10 .', from: 'C5', level: -13, pan: 0.6, hold: 2 },
      { instrument: 'electric_bass', pattern: '1 - - - - - 5 -', from: 'Ab1', level: -7 },
    ],
  },
  {
    names: { zh: '太空漫游', tw: '太空漫遊', en: 'Space Journey' },
    tempo: 108,
    beats: 4,
    room: 0.85,
    chords: 'C | D | C | D | Em | Cmaj7 | Am7 | D | Em | Bm | Cmaj7 | G | Am7 | Em | Cmaj7 | D',
    tune: `G4 - - - E5 - - - | F#5 - - - D5 - A4 - | G4 - C5 - G5 - - - | F#5 - - - - - . . |
      G5 - - F#5 E5 - B4 - | E5 - - - G5 - B5 - | A5 - - G5 E5 - C5 - | D5 - - - - - . . |
      B5 - - - G5 - E5 - | F#5 - - - D5 - B4 - | C5 - E5 - G5 - B5 - | B5 - - A5 G5 - . . |
      E5 - - G5 A5 - C6 - | B5 - - - G5 - E5 - | E5 - - - G5 - E5 - | D5 - - - A4 - . .`,
    parts: [
      { instrument: 'ocarina', level: -1, hold: 1 },
      { instrument: 'celesta', level: -6, pan: 0.3, bars: [8, 16] },
      {
        instrument: 'square_lead',
        pattern: '1 5 8 5 10 8 5 8 1 5 8 5 10 8 5 3',
        from: 'G3',
        level: -10,
        pan: -0.5,
        hold: 0.45,
      },
      { instrument: 'warm_pad', pattern: 'c', from: 'E3', level: -5, pan: 0.3, hold: 1 },
      { instrument: 'synth_bass', pattern: '1 - - 1 - - 1 -', from: 'G1', level: -8 },
      { drums: { kick: 'X..x....', rim: '....X...', hi_hat: '..x...xx' }, level: -11, bars: [4, 16] },
    ],
  },
  {
    names: { zh: '幽灵古堡', tw: '幽靈古堡', en: 'Spooky Castle' },
    tempo: 112,
    beats: 4,
    swing: 0.12,
    room: 0.6,
    chords: 'Cm | Cm | Fm | G7 | Cm | Ab | D7 G7 | Cm | Fm | Cm | G7 | Cm | Fm | Cm | Ab7 | G7',
    tune: `C4 . Eb4 . G4 F#4 G4 . | Eb4 . C4 . G3 . . . | F4 . Ab4 . C5 B4 C5 . | B4 . G4 . D4 . . . |
      C4 . Eb4 . G4 F#4 G4 . | Ab4 . C5 . Eb5 . C5 . | D5 . F#4 . G4 . B3 . | C4 - . . . . . . |
      C5 - - Ab4 F4 - Ab4 - | G4 - - Eb4 C4 - . . | D4 F4 G4 B4 D5 - B4 - | C5 - G4 - Eb4 - . . |
      F4 Ab4 C5 - F5 - C5 - | Eb5 - - C5 G4 - . . | Ab4 . Gb4 . Eb4 . C4 . | D4 . G4 . G3 . B3 .`,
    parts: [
      { instrument: 'bassoon', level: 0, octave: -1, hold: 0.75, bars: [0, 8] },
      { instrument: 'xylophone', level: -5, octave: 1, pan: 0.3, bars: [4, 8] },
      { instrument: 'celesta', level: 0, octave: 1, bars: [8, 16] },
      { instrument: 'clarinet', level: -5, pan: 0.3, bars: [8, 16] },
      { instrument: 'harpsichord', pattern: '. c . c', from: 'G3', level: -9, pan: -0.45, hold: 0.4 },
      { instrument: 'pizzicato', pattern: '1 . 1 0', from: 'C2', level: -4 },
      { drums: { low_block: '..x.....|..x...x.', high_block: '......x.|.......x' }, level: -15, pan: 0.5 },
    ],
  },
  {
    names: { zh: '温暖的故事', tw: '溫暖的故事', en: 'Story Time' },
    tempo: 96,
    beats: 4,
    room: 0.6,
    chords: 'G | Bm | C | G | Am7 | Em | C | D | C | D | Bm | Em | Am7 | G | C | Dsus D',
    tune: `B4 - - D5 G5 - - - | F#5 - - D5 B4 - - - | C5 - E5 - G5 - E5 - | D5 - - - - - B4 - |
      C5 - - B4 A4 - E5 - | G5 - - F#5 E5 - B4 - | C5 - E5 - G4 - C5 - | A4 - - - - - . . |
      E5 - G5 - C6 - B5 - | A5 - - F#5 D5 - A5 - | B5 - - A5 F#5 - D5 - | E5 - - - G5 - - - |
      A5 - - G5 E5 - C5 - | D5 - - G5 B4 - D5 - | E5 - - D5 C5 - G4 - | A4 - - - - - . .`,
    parts: [
      { instrument: 'piano', level: 0, hold: 1.1 },
      { instrument: 'piano', pattern: '1 5 8 10 1 5 8 5', from: 'G2', level: -4, pan: -0.25, hold: 1.9 },
      { instrument: 'slow_strings', pattern: 'c c', from: 'G3', level: -11, pan: 0.4, bars: [4, 16], hold: 1 },
    ],
  },
  {
    names: { zh: '摇篮曲', tw: '搖籃曲', en: 'Lullaby' },
    tempo: 92,
    beats: 3,
    room: 0.7,
    chords: 'F | Am | Bb | F | Gm | Dm | Bb | C | F | Am | Bb | Gm | F | C7 | F | F',
    tune: `A5 - - G5 F5 - | E5 - - - C5 - | D5 - F5 - Bb5 - | A5 - - - - - |
      G5 - - A5 Bb5 - | A5 - F5 - D5 - | D5 - F5 - D5 - | C5 - - - - - |
      A5 - - Bb5 C6 - | C6 - A5 - E5 - | F5 - Bb5 - D6 - | D6 - - C6 Bb5 - |
      A5 - C6 - A5 - | G5 - E5 - G5 - | F5 - - - - - | . . . . C5 -`,
    parts: [
      { instrument: 'music_box', level: 0, hold: 1.5 },
      { instrument: 'harp', pattern: '1 5 8 5 10 5', from: 'F2', level: -5, pan: -0.3, hold: 2 },
      { instrument: 'slow_strings', pattern: 'c', from: 'A3', level: -13, pan: 0.4, bars: [8, 16], hold: 1 },
    ],
  },
];
