/*
 * Draws one row of the MIDI panel and turns its clicks into actions. Name, volume and removal are
 * written to the project document, while play and stop go to the one preview player that all rows
 * share. The row keeps no state of its own: what is playing, selected or open comes in from the
 * panel as props.
 */
import { useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { format_mm_ss } from '#app/utils/texts.ts';
import { DeleteButton } from '#blocks/toolbox/list_panel/delete_button.tsx';
import { ListItem } from '#blocks/toolbox/list_panel/list_item.tsx';
import { NameInput } from '#blocks/toolbox/list_panel/name_input.tsx';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { take_name } from '#document/naming/take_name.ts';
import type { MidiEntry } from '#document/project_document.ts';
import { ask_to_remove } from '#document/references/ask_to_remove.ts';
import { remove_unless_in_use } from '#document/remove_unless_in_use.ts';
import { CollMark } from '#features/presence/coll_mark.tsx';
import { LevelSlider } from '#features/sounds/panel/level_slider.tsx';
import { PlayProgress } from '#features/sounds/panel/play_progress.tsx';
import { RowButton } from '#ui_kit/lists/row_button.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { copy_piece, edit_piece, unique_piece_name } from '../project_pieces.ts';
import { get_midi_player, start_preview, stop_preview } from './preview.ts';

type MidiItemProps = {
  piece: MidiEntry;
  /** The number by which blocks know the piece. */
  index: number;
  /**
   * True from the moment the preview is chosen, which is before its sounds have loaded.
   */
  is_playing: boolean;
  is_selected: boolean;
  /** Its volume slider is open. */
  is_editing: boolean;
  /**
   * Both callbacks take the id, so the panel can hand the same two functions to every row.
   */
  select: (id: string) => void;
  toggle_editing: (id: string) => void;
};

/**
 * Taken off the object once, so both are called without it as their receiver.
 */
const { edit_midimusic, remove_midimusic } = project_doc_ops.midimusic_op;

/**
 * The share of the piece already played. Position and length both come from the shared player, not
 * from this row, so the figure fits only the row that is playing. It is worked out anew at each
 * call.
 */
const get_progress = () => get_midi_player().get_position() / get_midi_player().piece.length;

/** A piece of the panel: its name and length, and what can be done with it. */
export function MidiItem({ piece, index, is_playing, is_selected, is_editing, select, toggle_editing }: MidiItemProps) {
  const { id, name, data, vol } = piece;
  const text = useText();
  // Given to both the list item and the name input, so that the two refer to the same element.
  const name_input = useRef<HTMLInputElement>(null);

  const rename = (typed: string) => {
    // The typed text first passes through take_name along with the current name, and the result is
    // then made unique among the pieces.
    const new_name = unique_piece_name(take_name(typed, name), id);
    report_click('MIDI-双击改名');
    // An unchanged name writes nothing to the document, though the click is still reported.
    if (new_name !== name) edit_midimusic(id, 'name', new_name);
    return true;
  };
  // The length is rounded to whole seconds before it is formatted, so 61.6 counts as 62, and a
  // missing or unreadable one shows as 0. The progress gives way while the volume slider is open.
  // Removal passes through remove_unless_in_use, which gets the actual deletion as a callback.
  // Pressing the slider is reported only while the piece is not playing, but each change of value
  // is written either way.
  return (
    <ListItem
      class_name="audio-item"
      {...{ id, is_selected, is_editing, select, name_input }}
      rename_entry={{ text: 'midimusic/midi_panel/modify_name', data_report: 'MIDI-右键改名' }}
      more_entries={[
        { text: 'midimusic/midi_panel/create_copy', data_report: 'MIDI-创建副本', on_click: () => copy_piece(piece) },
      ]}
    >
      {is_playing && !is_editing && <PlayProgress get_progress={get_progress} />}
      <div className="list-row">
        <span className="audio-number">{index}.</span>
        <NameInput
          ref={name_input}
          label={text('midimusic/midi_panel/modify_name')}
          name={name}
          is_chosen={is_selected && !is_playing}
          is_open={is_editing}
          on_second_click={() => report_click('MIDI-修改名称')}
          rename={rename}
        />
        <span className="audio-duration">{format_mm_ss(Math.round(Number(data?.duration) || 0))}</span>
        <DeleteButton
          name={name}
          data_report="MIDI-删除"
          remove={() =>
            remove_unless_in_use(
              CollElementType.Midi,
              id,
              () => remove_midimusic(piece),
              ask_to_remove('midimusic', piece, true),
            )
          }
        />
        <RowButton
          icon="#iconicon_bianji"
          label={`${text('midimusic/midi_panel/edit')}: ${name}`}
          data_report="MIDI-画板"
          on_click={() => edit_piece(id)}
        />
        <RowButton
          icon={is_playing ? '#iconicon-musicpause' : '#iconicon-play'}
          label={`${text(is_playing ? 'audio/audio_panel/stop' : 'audio/audio_panel/play')}: ${name}`}
          data_report="MIDI-播放"
          on_click={() => (is_playing ? stop_preview() : start_preview(piece))}
        />
        <RowButton
          icon="#iconicon-dropdown"
          label={`${text('sidebar/audio_volume')}: ${name}`}
          class_name="unfold"
          on_click={() => toggle_editing(id)}
        />
      </div>
      {is_editing && (
        <div className="audio-levels">
          <LevelSlider
            icon="#iconicon-volume"
            label={text('sidebar/audio_volume')}
            value={vol}
            on_press={() => is_playing || report_click('MIDI-调整音量')}
            on_change={(value) => edit_midimusic(id, 'vol', value)}
          />{' '}
        </div>
      )}
      <CollMark type={CollElementType.Midi} id={id} />
    </ListItem>
  );
}
