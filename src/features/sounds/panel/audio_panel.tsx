import './audio_panel.css';
import { memo, useDeferredValue, useEffect, useMemo, useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { AddButton, ListPanel, open_add_menu } from '#blocks/toolbox/list_panel/list_panel.tsx';
import { usePanelSelection } from '#blocks/toolbox/list_panel/use_panel_selection.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { add_menu_items } from '../add_menu.ts';
import type { AudioEntry } from '../audio_state.ts';
import { AudioItem } from './audio_item.tsx';
import { stop_preview } from './preview.ts';

/** A sound that can be played, and its index among all sounds of the project. */
type ListedSound = { sound: AudioEntry; position: number };

/** The project's sounds, above the blocks that play them. */
export function AudioPanelComponent() {
  const is_shown = useAppSelector((state) => state.current_toolbox_state.current_toolbox_name === 'sound');
  const latest = useAppSelector((state) => state.audio_state);
  // While a project opens, one sound after the other is ready: a list that nobody sees is not drawn for each.
  const deferred = useDeferredValue(latest);
  const sounds = is_shown ? latest : deferred;
  const order = useAppSelector((state) => state.audio_order_state);
  const text = useText();

  const listed = useMemo(
    () =>
      order.flatMap((id, position) => {
        const sound = sounds[id];
        return sound?.loaded === 'loaded' ? { sound, position } : [];
      }),
    [order, sounds],
  );
  const add_button = (
    <AddButton
      classnames="add-sound"
      aria-haspopup="menu"
      data_report="声音-添加声音"
      on_click={(event) => open_add_menu(event, add_menu_items())}
    >
      {text('sound')}
    </AddButton>
  );
  return (
    <ListPanel
      header={add_button}
      label={text('audio/audio_panel/audio_count')}
      has_items={listed.length > 0}
      reports={{ collapse: '声音-收起菜单', expand: '声音-展开菜单' }}
    >
      <AudioList listed={listed} />
    </ListPanel>
  );
}

const AudioList = memo(({ listed }: { listed: ListedSound[] }) => {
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
        {listed.map(({ sound, position }, index) => (
          <LazyRow key={sound.id} index={index} className="audio-item">
            <AudioItem
              sound={sound}
              index={position + 1}
              is_selected={sound.id === selected_id}
              is_editing={sound.id === editing_id}
              select={select_other}
              toggle_editing={toggle_editing}
            />
          </LazyRow>
        ))}
      </ul>
      {guide}
    </>
  );
});
