import './note_keyboard_panel.css';
import { useEffect, useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { piano_notes } from '#blocks/definitions/project_data/piano_notes.ts';
import { MidiPlayer } from '#media/sounds/playback/midi_player.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { show_toast } from '#ui_kit/notices/toast_state.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { get_note_field, hide_midi_keyboard } from './note_field.ts';

const MIDDLE_C = 'C4';

function show_chosen_key(keys: HTMLElement | null) {
  const key = keys?.querySelector<HTMLElement>('[aria-pressed=true]') ?? keys?.querySelector<HTMLElement>('.middle');
  if (keys && key) keys.scrollLeft = key.offsetLeft - keys.clientWidth / 2;
}

/** A whole piano, on which the note of an older note block is chosen. */
export function MidiNoteKeyboardPanel() {
  const text = useText();
  const [selected, select] = useState(() => Number.parseInt(get_note_field()?.get_value() ?? '', 10));
  useEffect(MidiPlayer.preload, []);

  const confirm = () => {
    if (!piano_notes[selected])
      return void app_store.dispatch(show_toast({ content: 'select_midi_key', type: 'error' }));
    get_note_field()?.set_value(String(selected));
    hide_midi_keyboard();
  };
  return (
    <DialogFrame class_name="note-keyboard" close_btn={false} on_request_close={hide_midi_keyboard}>
      <div ref={show_chosen_key} className="keys" onWheel={(event) => event.currentTarget.scrollBy(event.deltaY, 0)}>
        {piano_notes.map((name, index) => (
          <button
            key={name}
            type="button"
            className={name.length > 2 ? 'black' : name === MIDDLE_C ? 'middle' : undefined}
            aria-label={name}
            aria-pressed={index === selected}
            onClick={() => {
              select(index);
              MidiPlayer.play_note(index, 1);
            }}
          >
            <span>
              {name}
              <br />
              {index + 1}
            </span>
          </button>
        ))}
      </div>
      <footer>
        <ZuiButton type="secondary" width={110} onClick={hide_midi_keyboard}>
          {text('midi_editor/cancel')}
        </ZuiButton>
        <ZuiButton width={110} onClick={confirm}>
          {text('midi_editor/confirm')}
        </ZuiButton>
      </footer>
    </DialogFrame>
  );
}
