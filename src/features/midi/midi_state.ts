import { create_action, create_reducer } from '#app/store/actions.ts';
import type { MidiEntry } from '#document/project_document.ts';

export const MIDI_NUM_LIMIT = 15;

export const MidiPainterState = { CLOSE: 'close', NEW: 'new', EDIT: 'edit' } as const;
export type MidiPainterState = (typeof MidiPainterState)[keyof typeof MidiPainterState];

type MidiState = {
  /** In the order in which the pieces came. */
  midis: ReadonlyMap<string, MidiEntry>;
  /** Ids as the panel shows them. */
  midi_order: string[];
  show_midi_painter: MidiPainterState;
  /** Empty for a new piece. */
  editing_midi_id: string;
  /** Previewed in the panel; empty for none. */
  playing_id: string;
};

export const action_add_midi = create_action<MidiEntry>('tavlon/midi/add_midi');
/** All pieces of a project at once: each change copies the list. */
export const action_add_midis = create_action<MidiEntry[]>('tavlon/midi/add_midis');
export const action_update_midi = create_action<MidiEntry>('midi/update_midi');
export const action_reorder_midi = create_action<string[]>('midi/reoder_midi');
export const action_clear_midis = create_action('tavlon/midi/clear_midis');
export const action_remove_midi = create_action<string>('tavlon/midi/remove_midis');
export const action_set_midi_painter_state = create_action<MidiPainterState>('midi/set_painter_state');
export const action_set_editing_midi = create_action<string>('midi/set_editing_midi');
export const action_set_flyout_playing_id = create_action<string>('midi/set_flyout_playing_id');

const initial: MidiState = {
  midis: new Map(),
  midi_order: [],
  show_midi_painter: MidiPainterState.CLOSE,
  editing_midi_id: '',
  playing_id: '',
};

/** Older files say nothing of a volume that was never changed. */
const put = (state: MidiState, entries: MidiEntry[]) => ({
  ...state,
  midis: new Map([...state.midis, ...entries.map((entry) => [entry.id, { ...entry, vol: entry.vol ?? 100 }] as const)]),
});

/** The pieces that are left take the order of the panel; those that it does not list yet come last. */
function remove_midi(state: MidiState, midi_id: string): MidiState {
  if (!state.midis.has(midi_id) && !state.midi_order.includes(midi_id)) return state;
  const midi_order = state.midi_order.filter((id) => id !== midi_id);
  const ids = new Set([...midi_order, ...state.midis.keys()]);
  const midis = [...ids].flatMap((id) => (id === midi_id ? [] : (state.midis.get(id) ?? [])));
  return { ...state, midi_order, midis: new Map(midis.map((entry) => [entry.id, entry])) };
}

/** The MIDI pieces of the project and the painter that writes them. */
export const midi_state = create_reducer(initial, (on) => {
  on(action_add_midi, (state, entry) => put(state, [entry]));
  on(action_add_midis, (state, entries) => put(state, entries));
  on(action_update_midi, (state, entry) => (state.midis.has(entry.id) ? put(state, [entry]) : state));
  on(action_reorder_midi, (state, midi_order) => ({ ...state, midi_order }));
  on(action_clear_midis, (state) => ({ ...state, midis: new Map(), midi_order: [] }));
  on(action_remove_midi, remove_midi);
  on(action_set_midi_painter_state, (state, show_midi_painter) => ({ ...state, show_midi_painter }));
  on(action_set_editing_midi, (state, editing_midi_id) => ({ ...state, editing_midi_id }));
  on(action_set_flyout_playing_id, (state, playing_id) => ({ ...state, playing_id }));
});
