import { select, take } from 'typed-redux-saga';
import type { RootState } from '#app/store/app_store.ts';
import { action_set_midi_painter_state, MidiPainterState } from '#media/midi/midi_state.ts';
import { action_set_painter_state } from '#painter/painter_state.ts';
import { Plyk } from '#plyk';
import { close_dialog, show_dialog } from './dialogs/dialog_state.ts';

const layer_actions = [show_dialog, close_dialog, action_set_painter_state, action_set_midi_painter_state];

/** The keys of the block workspace work exactly while no dialog and no painter is open. */
export function* plyk_sagas() {
  while (true) {
    yield* take(layer_actions.map(({ type }) => type));
    const { dialog_state, painter_state, midi_state } = yield* select((state: RootState) => state);
    const is_covered =
      Object.values(dialog_state.display).includes(true) ||
      painter_state.visible ||
      midi_state.show_midi_painter !== MidiPainterState.CLOSE;
    Plyk.mainWorkspace?.set_hotkey_enable(!is_covered);
  }
}
