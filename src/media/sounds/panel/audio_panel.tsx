import './audio_panel.css';
import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { usePanelSelection } from '#blocks/toolbox/use_panel_selection.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { CodeBookButton } from '#help_book/code_book_button.tsx';
import { useEarlyLeave } from '#ui_kit/inputs/use_early_leave.ts';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { ExpandFooter, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { add_menu_items } from '../add_menu.ts';
import type { AudioEntry } from '../audio_state.ts';
import { AudioItem } from './audio_item.tsx';
import { stop_preview } from './preview.ts';

/** A sound that can be played, and its index among all sounds of the project. */
type ListedSound = { sound: AudioEntry; position: number };

function open_add_menu({ currentTarget }: MouseEvent) {
  const { right, top } = currentTarget.getBoundingClientRect();
  const menu_items = add_menu_items();
  if (menu_items.length > 0) app_store.dispatch(show_context_menu({ x: right + 2, y: top, menu_items }));
}

/** The project's sounds, above the blocks that play them. */
export function AudioPanelComponent() {
  const sounds = useAppSelector((state) => state.audio_state);
  const order = useAppSelector((state) => state.audio_order_state);
  const [is_expanded, set_is_expanded] = useState(true);
  const panel = useRef<HTMLDivElement>(null);
  const text = useText();
  useEarlyLeave(panel);

  const listed = order.flatMap((id, position) => {
    const sound = sounds[id];
    return sound?.loaded === 'loaded' ? { sound, position } : [];
  });
  return (
    <div ref={panel} className="audio-panel">
      <LegacyButton
        type="dark"
        classnames="add-sound"
        width="100%"
        height={28}
        aria-haspopup="menu"
        data_report="声音-添加声音"
        on_click={open_add_menu}
      >
        <Icon id="#iconicon_add" size={14} />
        {text('sound')}
      </LegacyButton>
      <div hidden={!is_expanded}>
        <AudioList listed={listed} />
      </div>
      <ExpandFooter
        label={text('audio/audio_panel/audio_count')}
        has_items={listed.length > 0}
        is_expanded={is_expanded}
        on_expand_btn_click={() => {
          report_click(is_expanded ? '声音-收起菜单' : '声音-展开菜单');
          set_is_expanded(!is_expanded);
        }}
      />
      <CodeBookButton blockType="has_sep" />
    </div>
  );
}

function AudioList({ listed }: { listed: ListedSound[] }) {
  const { is_shown, selected_id, editing_id, select, toggle_editing } = usePanelSelection('sound');
  const list = useRef<HTMLUListElement>(null);
  const guide = useDragSort(list, {
    item: '.audio-item',
    except: 'input:focus, button, .audio-levels',
    on_start: () => project_doc_ops.user.set_current_drag('audio'),
    on_sort: (from, to) => {
      const [dragged, target] = [listed[from], listed[to]];
      if (!dragged || !target) return;
      report_click('声音-调整排序');
      project_doc_ops.audio.set_audio_order(dragged.position, target.position);
    },
  });

  useEffect(() => (is_shown ? stop_preview : undefined), [is_shown]);

  const select_other = (id: string) => {
    if (editing_id) report_click('声音-收起');
    select(id);
  };
  return (
    <>
      <ul ref={list}>
        {listed.map(({ sound, position }) => (
          <AudioItem
            key={sound.id}
            sound={sound}
            index={position + 1}
            is_selected={sound.id === selected_id}
            is_editing={sound.id === editing_id}
            select={select_other}
            toggle_editing={toggle_editing}
          />
        ))}
      </ul>
      {guide}
    </>
  );
}
