const OCTAVE = ['C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'];
const [FIRST, LAST] = [9, 96];

/** The 88 keys of a piano from the lowest, A0 to C8. Blocks store a note as its place in this list. */
export const piano_notes = Array.from({ length: LAST - FIRST + 1 }, (_, index) => {
  const key = FIRST + index;
  return `${OCTAVE[key % 12]}${Math.floor(key / 12)}`;
});
