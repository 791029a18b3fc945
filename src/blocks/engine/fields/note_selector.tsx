/*
 * Shows a piano on which a press chooses the note of a field. A press marks the key, passes the
 * note to the request and plays it, and the piano stays open until `useClosing` ends it. The white
 * keys are buttons made from `NOTES`; the black ones are only drawn and can't be chosen.
 */
import './note_selector.css';
import '#ui_kit/icons/midi_painter_icons.ts';
import { useState } from 'react';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';
import { NOTES } from '#blocks/definitions/project_data/piano_notes.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useClosing, usePlaceBeside } from './popup.ts';

/** The white keys of three octaves, and their images. */
const note_icon_pairs = NOTES.map((note) => [note, `#icon${note.toLowerCase()}`] as const);

/** Between which white keys the black ones lie: none follows E and B. */
const black_keys = note_icon_pairs.slice(0, -1).flatMap(([note], index) => (/^[EB]/.test(note) ? [] : [index]));

/** A piano to choose a note on. */
export function NoteSelector({ request }: { request: WidgetRequest }) {
  const element = usePlaceBeside(request);
  // The mark is read from this state, so it moves with a press without waiting for a new request.
  const [chosen, choose] = useState(request.value);
  useClosing(element);
  const take = (note: string) => {
    choose(note);
    request.set_value(note, true);
    editor_parts.midi_module.play_note(note);
  };
  // A black key stands on the right border of its white one: index 3 is at 4 * 100 / n percent for
  // n white keys.
  return (
    <div ref={element} className="note-selector" role="dialog" tabIndex={-1}>
      <div className="piano">
        {note_icon_pairs.map(([note, icon]) => (
          <button
            key={note}
            type="button"
            tabIndex={-1}
            aria-label={note}
            aria-pressed={note === chosen}
            {...on_each_press(() => take(note))}
          >
            <Icon id={icon} size={24} />
          </button>
        ))}
        {black_keys.map((index) => (
          <i key={index} style={{ left: `${((index + 1) * 100) / note_icon_pairs.length}%` }} />
        ))}
      </div>
    </div>
  );
}
