/** The buzzer's note is chosen on a piano. */
import { useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { is_black_key, PianoDialog } from '#features/midi/keyboard/piano_dialog.tsx';
import { type BlockArgument, type Field, Plyk } from '#plyk';
import { notes } from './notes.ts';
import { play } from './play_note.ts';

const names = notes.map(({ name }) => name);

let edited: Field | undefined;

/** A dropdown that opens the piano in place of its list. */
export function create_note_field(argument: BlockArgument) {
  const field = Plyk.registry.create({ ...argument, type: 'field_dropdown' });
  field.show_editor = () => {
    edited = field;
    app_store.dispatch(show_dialog({ dialog_type: 'hardware_midi' }));
  };
  return field;
}

export function HardwareMidiKeyboardPanel({ type: dialog_type }: { type: string }) {
  const [chosen, choose] = useState<number>();
  const shown = String(chosen ?? edited?.get_value());
  const close = () => app_store.dispatch(close_dialog({ dialog_type }));
  const press = (index: number) => {
    const note = notes[index];
    if (!note || is_black_key(note.name)) return;
    choose(note.frequency);
    play(note.frequency);
  };
  const confirm = () => {
    // Without a press the note stays, which a co-editor may have changed meanwhile.
    if (chosen !== undefined) edited?.set_value(chosen);
    close();
  };
  return (
    <PianoDialog
      names={names}
      selected={notes.findIndex(({ frequency }) => String(frequency) === shown)}
      messages="hardware/midi"
      on_press={press}
      on_confirm={confirm}
      on_close={close}
    />
  );
}
