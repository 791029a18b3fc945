/*
 * Edits the pieces of music. `midimusic` is a list of `[id, piece]` pairs and `midi_order` a
 * separate list of ids, so one piece can have a different index in each. Methods that get an id
 * look the index up in the open document just before they build their operations.
 */
import { open_document } from '../open_document.ts';
import type { MidiEntry } from '../project_document.ts';
import { apply_ops, insert, move, remove, set, set_props } from './doc_ops.ts';
import { switch_on } from './toolbox_ops.ts';

/**
 * Gives -1 for an unknown id or a document without the list; reading the list at -1 then yields
 * undefined, which ends the edits below.
 */
const position_of = (midi_id: string) => open_document().midimusic?.findIndex(([id]) => id === midi_id) ?? -1;

export const midimusic_op = {
  add_midimusic(entry: MidiEntry, order_index: number) {
    apply_ops(
      switch_on('midimusic'),
      insert(['midimusic', open_document().midimusic.length], [entry.id, entry]),
      insert(['midi_order', order_index], entry.id),
    );
  },

  set_midimusic_order(from: number, to: number) {
    apply_ops(move(['midi_order', from], ['midi_order', to]));
  },

  /** Changes one field of a piece. Its name stands in the notes' header too. */
  edit_midimusic<K extends keyof MidiEntry>(id: string, key: K, value: MidiEntry[K]) {
    const index = position_of(id);
    const piece = open_document().midimusic[index]?.[1];
    if (!piece) return;
    const path = ['midimusic', index, 1];
    apply_ops(
      set([...path, key], value),
      key === 'name' && piece.data
        ? set([...path, 'data'], { ...piece.data, header: { ...piece.data.header, name: value } })
        : null,
    );
  },

  /** Field by field: the piece stands in a list, where one that a co-editor writes at the same moment would come to it. */
  set_midimusic(entry: MidiEntry) {
    const index = position_of(entry.id);
    const piece = open_document().midimusic[index]?.[1];
    if (!piece) return;
    // Compares by identity: a `data` object built anew counts as changed even with equal content.
    // Fields that `entry` lacks stay as they are.
    const changed = Object.entries(entry).filter(([key, value]) => value !== piece[key as keyof MidiEntry]);
    apply_ops(switch_on('midimusic'), ...set_props(['midimusic', index, 1], Object.fromEntries(changed)));
  },

  remove_midimusic(entry: MidiEntry) {
    const index = position_of(entry.id);
    const order_index = open_document().midi_order.indexOf(entry.id);
    // Each list is handled by itself, so a piece found in just one of them still goes from there.
    apply_ops(
      order_index < 0 ? null : remove(['midi_order', order_index]),
      index < 0 ? null : remove(['midimusic', index], open_document().midimusic[index]),
    );
  },
};
