import { complete, is_record, is_text } from '#coll';
import type { MidiEntry, ProjectDocument } from '#document/project_document.ts';

/** Some older projects have a record of pieces in place of a list. */
export const read_pieces = (stored: unknown): ProjectDocument['midimusic'] =>
  (is_record(stored) ? Object.entries(stored) : Array.isArray(stored) ? stored : [])
    .filter((entry) => Array.isArray(entry) && is_text(entry[0]) && is_record(entry[1]))
    .map(([id, piece]) => [id, { ...complete({ name: 'MIDI' }, piece), id } as MidiEntry]);
