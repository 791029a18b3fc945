import { app_store } from '#app/store/app_store.ts';
import type { Field } from '#plyk';
import { action_set_midi_show } from '../midi_state_old.ts';

let note_field: Field | undefined;

/** The field that the piano was last opened for. */
export const get_note_field = () => note_field;

export function show_midi_keyboard(field: Field) {
  note_field = field;
  app_store.dispatch(action_set_midi_show(true));
}

export const hide_midi_keyboard = () => void app_store.dispatch(action_set_midi_show(false));
