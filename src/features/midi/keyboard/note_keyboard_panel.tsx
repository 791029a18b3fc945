import { useEffect, useState } from 'react';
import { piano_notes } from '#blocks/definitions/project_data/piano_notes.ts';
import { MidiPlayer } from '#features/sounds/playback/midi_player.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { get_note_field, hide_midi_keyboard } from './note_field.ts';
import { PianoDialog } from './piano_dialog.tsx';

/** The piano of the older note blocks. */
export function MidiNoteKeyboardPanel() {
  const [pressed, set_pressed] = useState<number>();
  // Without a press the note stays, which a co-editor may change meanwhile.
  const get_selected = () => pressed ?? Number.parseInt(get_note_field()?.get_value() ?? '', 10);
  useEffect(MidiPlayer.preload, []);

  const press = (index: number) => {
    set_pressed(index);
    MidiPlayer.play_note(index, 1);
  };
  const confirm = () => {
    const selected = get_selected();
    if (!piano_notes[selected]) return show_error_toast('select_midi_key');
    get_note_field()?.set_value(String(selected));
    hide_midi_keyboard();
  };
  return (
    <PianoDialog
      names={piano_notes}
      selected={get_selected()}
      messages="midi_editor"
      on_press={press}
      on_confirm={confirm}
      on_close={hide_midi_keyboard}
    />
  );
}
