const NAMES = ['C', 'Db', 'D', 'Eb', 'E', 'F', 'Gb', 'G', 'Ab', 'A', 'Bb', 'B'];
const MIDI_BB0 = 22;
const MIDI_A4 = 69;

/** What a buzzer plays, from Bb0 to D8, in whole Hz. Projects store the frequency. */
export const notes = Array.from({ length: 89 }, (_, at) => {
  const midi = MIDI_BB0 + at;
  return {
    name: `${NAMES[midi % 12]}${Math.floor(midi / 12) - 1}`,
    frequency: Math.round(440 * 2 ** ((midi - MIDI_A4) / 12)),
  };
});
