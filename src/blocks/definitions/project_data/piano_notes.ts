const OCTAVE = ['C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'];
const [FIRST, LAST] = [9, 96];

/** The 88 keys of a piano from the lowest, A0 to C8. Blocks store a note as its place in this list. */
export const piano_notes = Array.from({ length: LAST - FIRST + 1 }, (_, index) => {
  const key = FIRST + index;
  return `${OCTAVE[key % 12]}${Math.floor(key / 12)}`;
});

/** The 22 white keys from C3 up to C6: the rows of a MIDI piece. Blocks number them from 1. */
export const NOTES = piano_notes
  .slice(piano_notes.indexOf('C3'), piano_notes.indexOf('C6') + 1)
  .filter((name) => !name.includes('#'));
