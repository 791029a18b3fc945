/*
 * Lists the project's MIDI pieces in their stored order, with a button to add more. Pieces and
 * order are read from the store, but sorting writes to the project document. Selection and the
 * open slider come from usePanelSelection, and each row gets them as plain flags.
 */
import '#features/sounds/panel/audio_panel.css';
import { useEffect, useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { AddButton, ListPanel, open_add_menu } from '#blocks/toolbox/list_panel/list_panel.tsx';
import { usePanelSelection } from '#blocks/toolbox/list_panel/use_panel_selection.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { MIDI_NUM_LIMIT } from '../midi_state.ts';
import { compose_piece, has_room, import_piece } from '../project_pieces.ts';
import { MidiItem } from './midi_item.tsx';
import { stop_preview } from './preview.ts';

const menu_items = [
  {
    text: 'midimusic/midi_panel/music_painter',
    icon: '#iconicon-musicedrawingboard',
    data_report: 'MIDI-音乐画板添加',
    on_click: () => compose_piece(),
  },
  {
    text: 'midimusic/midi_panel/import',
    icon: '#iconicon-import',
    data_report: 'MIDI-本地导入',
    // The callback does nothing when no file was chosen, since file is then undefined.
    on_click: () => choose_files('.vxmid', ([file]) => file && import_piece(file), false),
  },
];

/** The project's MIDI pieces, above the blocks that play them. It looks like the panel of the sounds. */
export function MidiPanelComponent() {
  const { midis, midi_order, playing_id } = useAppSelector((state) => state.midi_state);
  const { is_shown, selected_id, editing_id, select, toggle_editing } = usePanelSelection('midimusic');
  const list = useRef<HTMLUListElement>(null);
  const text = useText();
  // Ids without a piece are dropped before the rows are numbered, so the numbers have no gaps.
  const pieces = midi_order.flatMap((id) => midis.get(id) ?? []);
  // Counts ids, not drawn rows: an id whose piece is absent still takes one of the 15 places.
  const is_full = midi_order.length >= MIDI_NUM_LIMIT;
  // The effect does nothing but return stop_preview as its cleanup, so a preview ends when the
  // panel is hidden or unmounted.
  useEffect(() => (is_shown ? stop_preview : undefined), [is_shown]);
  // A drag may not begin on buttons, the volume slider or a name being typed. A name input without
  // focus can still be dragged.
  const guide = useDragSort(list, {
    item: '.audio-item',
    except: 'input:focus, button, .audio-levels',
    on_start: () => project_doc_ops.user.set_current_drag('midimusic'),
    on_sort: (from, to) => {
      report_click('MIDI-调整排序');
      project_doc_ops.midimusic_op.set_midimusic_order(from, to);
    },
  });

  // A full list only marks the button with aria-disabled, so clicks still arrive and has_room
  // decides whether the menu opens.
  const add_button = (
    <div style={{ filter: is_full ? 'grayscale(1)' : undefined }}>
      <AddButton
        aria-haspopup="menu"
        aria-disabled={is_full}
        data_report="MIDI-添加MIDI"
        on_click={(event) => has_room() && open_add_menu(event, menu_items)}
      >
        {text('midimusic')}
      </AddButton>
    </div>
  );
  return (
    <ListPanel
      header={add_button}
      label={text('midimusic/midi_panel/midi_count')}
      has_items={pieces.length > 0}
      reports={{ collapse: 'MIDI-收起菜单', expand: 'MIDI-展开菜单' }}
    >
      <ul ref={list}>
        {pieces.map((piece, index) => (
          <LazyRow key={piece.id} index={index} className="audio-item">
            <MidiItem
              piece={piece}
              index={index + 1}
              is_playing={piece.id === playing_id}
              is_selected={piece.id === selected_id}
              is_editing={piece.id === editing_id}
              select={select}
              toggle_editing={toggle_editing}
            />
          </LazyRow>
        ))}
      </ul>
      {guide}
    </ListPanel>
  );
}
