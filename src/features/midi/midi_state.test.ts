/*
 * Checks the reducer alone, without a store: the order of the map, removal, and the default
 * volume.
 */
import { expect, test } from 'vitest';
import type { MidiEntry } from '#document/project_document.ts';
import { action_add_midi, action_remove_midi, action_reorder_midi, midi_state } from './midi_state.ts';

const piece = (id: string) => ({ id, name: id }) as MidiEntry;

test('pieces keep the order in which they came until one is removed, then the order of the panel', () => {
  const actions = ['a', 'b', 'c'].map((id) => action_add_midi(piece(id)));
  // Reducing from undefined starts at the initial state. The reorder changes midi_order only, so
  // the map still reads a, b, c until the removal rebuilds it.
  const three = [...actions, action_reorder_midi(['c', 'a', 'b'])].reduce(midi_state, undefined);
  expect([...(three?.midis.keys() ?? [])]).toEqual(['a', 'b', 'c']);
  expect([...midi_state(three, action_remove_midi('b')).midis.keys()]).toEqual(['c', 'a']);
  // An unknown id must return the same object, not an equal copy.
  expect(midi_state(three, action_remove_midi('unknown'))).toBe(three);
});

test('a piece without a volume has all of it, and a silent one stays silent', () => {
  const volume = (entry: MidiEntry) => midi_state(undefined, action_add_midi(entry)).midis.get('a')?.vol;
  expect([volume(piece('a')), volume({ ...piece('a'), vol: 0 })]).toEqual([100, 0]);
});
