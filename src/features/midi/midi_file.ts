/** Standard MIDI files. The library that reads and writes them loads on first use. */
import { BASE_BPM, type RawMidi } from './piece.ts';
import { read_tagged_name, tag_name } from './piece_file.ts';

/** The instrument and the backing track are kept in the file's name. Throws for what is no MIDI file. */
export async function parse_midi_file(file: ArrayBuffer): Promise<RawMidi> {
  const { Midi } = await import('@tonejs/midi');
  const { header, tracks, duration } = new Midi(file);
  const { name, inst, obb } = read_tagged_name(header.name);
  const notes_only = tracks.map(({ notes }) => ({
    notes: notes.map(({ name, time, duration }) => ({ name, time, duration })),
  }));
  return { header: { name, tempos: header.tempos }, tracks: notes_only, duration, inst, obb };
}

export async function output_midi_file_in_Uint8Array(piece: RawMidi) {
  const { Midi } = await import('@tonejs/midi');
  const midi = new Midi();
  midi.name = tag_name(piece, 0);
  midi.header.setTempo(piece.header.tempos[0]?.bpm ?? BASE_BPM);
  for (const { notes } of piece.tracks) {
    const track = midi.addTrack();
    for (const { name, time, duration } of notes) track.addNote({ name, time, duration });
  }
  return { data: midi.toArray(), MIME: 'audio/mid', suffix: 'mid' };
}
