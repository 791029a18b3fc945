import '#media/sounds/panel/audio_panel.css';
import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { usePanelSelection } from '#blocks/toolbox/use_panel_selection.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { CodeBookButton } from '#help_book/code_book_button.tsx';
import { useEarlyLeave } from '#ui_kit/inputs/use_early_leave.ts';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { ExpandFooter, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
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
    on_click: () => choose_files('.vxmid', ([file]) => file && import_piece(file), false),
  },
];

function open_add_menu({ currentTarget }: MouseEvent) {
  const { right, top } = currentTarget.getBoundingClientRect();
  if (has_room()) app_store.dispatch(show_context_menu({ x: right + 2, y: top, menu_items }));
}

/** The project's MIDI pieces, above the blocks that play them. It looks like the panel of the sounds. */
export function MidiPanelComponent() {
  const { midis, midi_order, playing_id } = useAppSelector((state) => state.midi_state);
  const { is_shown, selected_id, editing_id, select, toggle_editing } = usePanelSelection('midimusic');
  const [is_expanded, set_is_expanded] = useState(true);
  const [panel, list] = [useRef<HTMLDivElement>(null), useRef<HTMLUListElement>(null)];
  const text = useText();
  const pieces = midi_order.flatMap((id) => midis.get(id) ?? []);
  const is_full = midi_order.length >= MIDI_NUM_LIMIT;
  useEarlyLeave(panel);
  useEffect(() => (is_shown ? stop_preview : undefined), [is_shown]);
  const guide = useDragSort(list, {
    item: '.audio-item',
    except: 'input:focus, button, .audio-levels',
    on_start: () => project_doc_ops.user.set_current_drag('midimusic'),
    on_sort: (from, to) => {
      report_click('MIDI-调整排序');
      project_doc_ops.midimusic_op.set_midimusic_order(from, to);
    },
  });

  return (
    <div ref={panel} className="audio-panel">
      <div style={{ filter: is_full ? 'grayscale(1)' : undefined }}>
        <LegacyButton
          type="dark"
          classnames="add-sound"
          width="100%"
          height={28}
          aria-haspopup="menu"
          aria-disabled={is_full}
          data_report="MIDI-添加MIDI"
          on_click={open_add_menu}
        >
          <Icon id="#iconicon_add" size={14} />
          {text('midimusic')}
        </LegacyButton>
      </div>
      <ul ref={list} hidden={!is_expanded}>
        {pieces.map((piece, index) => (
          <MidiItem
            key={piece.id}
            piece={piece}
            index={index + 1}
            is_playing={piece.id === playing_id}
            is_selected={piece.id === selected_id}
            is_editing={piece.id === editing_id}
            select={() => select(piece.id)}
            toggle_editing={() => toggle_editing(piece.id)}
          />
        ))}
      </ul>
      {guide}
      <ExpandFooter
        label={text('midimusic/midi_panel/midi_count')}
        has_items={pieces.length > 0}
        is_expanded={is_expanded}
        on_expand_btn_click={() => {
          report_click(is_expanded ? 'MIDI-收起菜单' : 'MIDI-展开菜单');
          set_is_expanded(!is_expanded);
        }}
      />
      <CodeBookButton blockType="has_sep" />
    </div>
  );
}
