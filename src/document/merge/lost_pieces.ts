import type { Doc, JSONOpList } from 'ot-json1';
import { v4 as new_id } from 'uuid';
import { is_same } from '#coll';
import { unique_dash_name } from '../naming/dash_unique_names.ts';
import type { MidiEntry, ProjectDocument } from '../project_document.ts';

type Pieces = Pick<ProjectDocument, 'midimusic' | 'midi_order'>;

/** The name stands beside the notes, too. A co-editor's piece may have none. */
const with_name = ({ data }: MidiEntry, name: string) => ({ ...data, header: { ...data?.header, name } });
const sound_alike = (a: MidiEntry, b?: MidiEntry) => b !== undefined && is_same(with_name(a, ''), with_name(b, ''));

/**
 * Of a piece of music that two people have composed on at the same moment, or that one of them has deleted, one version
 * stays. Gives the operations that add what this user has made of it as another: `base` is without the own edits, `mine`
 * with them, and `joined` has those of the others, too.
 */
export function lost_pieces(base: Pieces, mine: Pieces, joined: Pieces): JSONOpList[] {
  if (base.midimusic === mine.midimusic) return [];
  const before = new Map(base.midimusic);
  const names = joined.midimusic.map(([, { name }]) => name);
  return mine.midimusic.flatMap(([id, piece]): JSONOpList[] => {
    const old = before.get(id);
    const index = joined.midimusic.findIndex(([other_id]) => other_id === id);
    const left = joined.midimusic[index]?.[1];
    if (sound_alike(piece, old) || sound_alike(piece, left)) return [];
    // It has a new name at most.
    if (left && sound_alike(left, old))
      return [['midimusic', index, 1, 'data', { r: true, i: with_name(piece, left.name) as unknown as Doc }]];
    const name = unique_dash_name(piece.name, names);
    names.push(name);
    const added = { ...piece, id: new_id(), name, data: with_name(piece, name) };
    return [
      ['midimusic', joined.midimusic.length, { i: [added.id, added as unknown as Doc] }],
      ['midi_order', joined.midi_order.length, { i: added.id }],
    ];
  });
}
