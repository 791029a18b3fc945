/** Between a piece as the project holds it, and as the painter shows it. */
import {
  BASE_BPM,
  build_piece,
  end_of,
  type InstrumentEnum,
  NO_OBB,
  NOTES,
  type RawMidi,
  steps_to_seconds,
  try_parse,
} from '#features/midi/piece.ts';
import type { NoteGridModel } from './grid/note_grid_model.ts';

export type PanelSettings = { bpm: number; inst: InstrumentEnum; obb: string };

/** No piece, or one that cannot be read, gives an empty grid. */
export function read_piece(piece: RawMidi | undefined) {
  const { tracks = [], bpm = BASE_BPM, inst = 'game', obb = NO_OBB } = (piece && try_parse(piece)) ?? {};
  const settings: PanelSettings = { bpm, obb, inst };
  const notes = tracks.flatMap((track) => track.notes);
  return { notes: notes.map(({ name, time, duration }) => ({ name, time, duration })), settings };
}

/** Nothing where nothing can be heard. Notes that the mode hides are kept, in muted tracks. */
export function buildMidiJson({ notes, rows }: NoteGridModel, settings: PanelSettings, header?: RawMidi['header']) {
  const is_hidden = ({ name }: { name: string }) => NOTES.includes(name) && !rows.includes(name);
  const heard = notes.filter((note) => !is_hidden(note));
  if (heard.length === 0) return undefined;
  const piece = build_piece(notes, settings, header);
  return {
    ...piece,
    duration: steps_to_seconds(end_of(heard), settings.bpm),
    tracks: piece.tracks.map((track) => (track.notes.some(is_hidden) ? { ...track, muted: true } : track)),
  };
}
