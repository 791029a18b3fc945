import { parse_midi_file } from '#features/midi/midi_file.ts';
import type { RawMidi } from '#features/midi/piece.ts';
import { fetch_midi_file } from '#features/midi/playback/resources.ts';

/** Reads a MIDI file that comes with the program. Nothing if it cannot be loaded. */
export async function read_example(path: string): Promise<RawMidi | undefined> {
  try {
    return await parse_midi_file(await fetch_midi_file(`${path}.mid`));
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
