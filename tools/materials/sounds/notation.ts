/**
 * Music as text. A line has one word for each step of its bar, and "|" between bars: "-" holds the word before, "." is
 * a rest. In a tune the words are notes ("F#4", or several at once: "C4+E4"). In an accompaniment they are tones of the
 * bar's chord: 1, 3, 5, 7, 8 and 10 above its root, 0 for the fifth below it, and "c" for the whole chord.
 */

/** `start` and `length` count bars. */
export type Step = { word: string; start: number; length: number };

export function read_steps(line: string): Step[] {
  const steps: Step[] = [];
  for (const [bar, text] of line.split('|').entries()) {
    const words = text.trim().split(/\s+/);
    const length = 1 / words.length;
    for (const [index, word] of words.entries()) {
      const before = steps.at(-1);
      if (word === '-' && before) before.length += length;
      else steps.push({ word, start: bar + index * length, length });
    }
  }
  return steps.filter(({ word }) => word !== '.');
}

export const count_bars = (line: string) => line.split('|').length;

const LETTERS = 'C D EF G A B';

/** Splits "Bbm7" into the semitones above C, and "m7". */
function read_letter(word: string): [semitones: number, rest: string] {
  const [, letter, accidental, rest = ''] = word.match(/^([A-G])([#b]?)(.*)$/) ?? [];
  if (!letter) throw new Error(`"${word}" is neither a note nor a chord.`);
  return [LETTERS.indexOf(letter) + Number(accidental === '#') - Number(accidental === 'b'), rest];
}

/** MIDI numbers: C4 is 60. */
export const keys_of_notes = (word: string) =>
  word.split('+').map((note) => {
    const [semitones, octave] = read_letter(note);
    return semitones + 12 * (Number(octave) + 1);
  });

/** Semitones above the root: third, fifth and maybe seventh. */
const CHORDS: Partial<Record<string, [number, number, number?]>> = {
  '': [4, 7],
  m: [3, 7],
  sus: [5, 7],
  7: [4, 7, 10],
  m7: [3, 7, 10],
  maj7: [4, 7, 11],
};

/** The keys of an accompaniment's word. The root, and all of a whole chord, lie in the octave from `lowest`. */
export function keys_in_chord(word: string, chord: string, lowest: number) {
  const [pitch_class, kind] = read_letter(chord);
  const intervals = CHORDS[kind];
  if (!intervals) throw new Error(`"${chord}" is not a known chord.`);
  const [third, fifth, seventh = 12] = intervals;
  const in_range = (key: number) => lowest + ((key + 120 - lowest) % 12);
  if (word === 'c')
    return [...new Set([0, third, fifth, seventh].map((up) => in_range(pitch_class + up)))].sort((a, b) => a - b);
  const up = { 0: fifth - 12, 1: 0, 3: third, 5: fifth, 7: seventh, 8: 12, 10: third + 12 }[Number(word)];
  if (up === undefined) throw new Error(`"${word}" is not a tone of a chord.`);
  return [in_range(pitch_class) + up];
}
