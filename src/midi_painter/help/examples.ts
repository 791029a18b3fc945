import type { RawMidi } from '#media/midi/piece.ts';
import { read_tagged_name } from '#media/midi/piece_file.ts';
import { fetch_midi_file } from '#media/midi/playback/resources.ts';

/** Reads a MIDI file that comes with the program. Nothing if it cannot be loaded. */
export async function read_example(path: string): Promise<RawMidi | undefined> {
  try {
    const [{ Midi }, file] = await Promise.all([import('@tonejs/midi'), fetch_midi_file(`${path}.mid`)]);
    const { header, tracks } = new Midi(file);
    const { name, inst, obb } = read_tagged_name(header.name);
    const notes_only = tracks.map(({ notes }) => ({
      notes: notes.map(({ name, time, duration }) => ({ name, time, duration })),
    }));
    return { header: { name, tempos: header.tempos }, tracks: notes_only, inst, obb };
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
