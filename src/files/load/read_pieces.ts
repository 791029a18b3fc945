import { complete, is_record, is_text } from '#coll';
import type { MidiEntry, ProjectDocument } from '#document/project_document.ts';

/** Some older projects have a record of pieces in place of a list. */
export const read_pieces = (stored: unknown): ProjectDocument['midimusic'] =>
  (is_record(stored) ? Object.entries(stored) : Array.isArray(stored) ? stored : [])
    .filter((entry) => Array.isArray(entry) && is_text(entry[0]) && is_record(entry[1]))
    .map(([id, piece]) => [id, with_sounds({ ...complete({ name: 'MIDI' }, piece), id } as MidiEntry)]);

/** In some older pieces only the header's name tells them. */
function with_sounds(piece: MidiEntry): MidiEntry {
  const { data } = piece;
  if (!is_record(data?.header)) return piece;
  const sounds = complete(read_sounds(String(data.header.name)), { inst: data.inst, obb: data.obb });
  return { ...piece, data: { ...data, ...sounds } };
}

/** The instrument and the backing track of a header's name such as "Song?obb=jazz&inst=piano". */
export function read_sounds(header_name: string) {
  const values = new URLSearchParams(header_name.split('?')[1]);
  return { inst: values.get('inst') ?? 'game', obb: values.get('obb') ?? '__NONE__' };
}
