/** Writes the help's example pieces, and the tune with which an instrument is tried, as MIDI files. */
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { output_midi_file_in_Uint8Array } from '#features/midi/midi_file.ts';
import { build_piece, type PieceSettings, STEPS_PER_BAR } from '#features/midi/piece.ts';
import { read_steps } from '../materials/sounds/notation.ts';
import { MIDI_FOLDER } from './folder.ts';

/** Voices are lines of `notation.ts`. A tune with a backing track follows that track's chords. */
const examples: Record<string, PieceSettings & { voices: string[] }> = {
  'inst/example/inst-example': { bpm: 160, inst: 'game', obb: '__NONE__', voices: ['C4 E4 G4 C5 G4 - C5 -'] },
  'docs/demo/moon_dance': {
    bpm: 128,
    inst: 'electric',
    obb: 'dance',
    voices: [
      `A4 . C5 E5 - D5 C5 . | A4 . C5 F5 - E5 C5 . | G4 . C5 E5 - G5 E5 . | D5 - B4 G4 - . B4 D5 |
       E5 . A5 E5 - D5 C5 . | F5 . A5 F5 - E5 C5 . | E5 G5 E5 C5 - D5 E5 . | D5 - B4 - A4 - - .`,
    ],
  },
  'docs/demo/little_knight': {
    bpm: 150,
    inst: 'game',
    obb: 'rock_mid_high',
    voices: [
      `C5 . C5 G4 C5 - E5 . | D5 . D5 B4 G4 - . . | A4 C5 E5 A5 - G5 E5 . | F5 - E5 D5 C5 - A4 . |
       G4 C5 E5 G5 - E5 G5 . | B5 - G5 D5 - . G5 . | A5 G5 E5 C5 - E5 A5 . | F5 - D5 - C5 - - .`,
    ],
  },
  'docs/demo/tiptoe_cat': {
    bpm: 100,
    inst: 'joker',
    obb: 'hiphop_mid_low',
    voices: [
      `A4 . . C5 . A4 E5 . | G4 . . B4 . G4 D5 . | A4 . C5 . E5 F5 E5 C5 | B4 . G4 . E4 - . . |
       E5 . E5 G5 . E5 A5 . | G5 . E5 . D5 B4 . . | C5 . A4 C5 . E5 C5 . | B4 . G4 . A4 - - .`,
    ],
  },
  'docs/demo/starlight': {
    bpm: 96,
    inst: 'dream',
    obb: '__NONE__',
    voices: [
      `E5 - G5 - C6 - B5 G5 | A5 - E5 - C5 - . E5 | F5 - A5 - G5 F5 E5 F5 | D5 - - - G5 - . . |
       E5 - G5 - C6 - B5 C6 | A5 - - G5 F5 - A5 - | G5 - F5 - D5 - B4 - | C5+E5 - - - - - . .`,
      `C4 G4 C5 G4 . . . . | A3 E4 A4 E4 . . . . | F4 A4 C5 A4 . . . . | G3 D4 G4 B4 . . . . |
       C4 G4 C5 G4 . . . . | F4 A4 C5 A4 . . . . | G3 D4 G4 D4 . . . . | C4+G4 - - - - - . .`,
    ],
  },
  'docs/demo/accompaniment_example': {
    bpm: 120,
    inst: 'piano',
    obb: 'latin',
    voices: [
      `E5 - . G5 - . E5 C5 | F5 - . A5 - . F5 C5 | D5 - G5 - B4 - D5 - | C5 - A4 - B4 - D5 - |
       C5+E5 - . C5+E5 - . G5 . | C5+F5 - . C5+F5 - . A5 . | G5 F5 D5 B4 - D5 G5 . | A5 - F5 - G5 - - .`,
    ],
  },
};

for (const [path, { voices, ...settings }] of Object.entries(examples)) {
  const notes = voices
    .flatMap(read_steps)
    .flatMap(({ word, start, length }) =>
      word.split('+').map((name) => ({ name, time: start * STEPS_PER_BAR, duration: length * STEPS_PER_BAR })),
    );
  const piece = build_piece(notes, settings);
  const file = `${MIDI_FOLDER}/${path}.mid`;
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, (await output_midi_file_in_Uint8Array(piece)).data);
}
