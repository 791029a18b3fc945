import '#ui_kit/lists/scroll_edges.css';
import './style_panel.css';
import { type MouseEvent, useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { register_dom_element } from '#app/utils/dom_elements.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { get_current_entity, is_scene_selected } from '#document/theatre/theatre_selectors.ts';
import { CollRoadblock } from '#features/presence/coll_mark.tsx';
import { useStyleConflict } from '#features/presence/use_style_conflict.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { beside } from '#ui_kit/menus/menu_place.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { get_add_menu } from './style_commands.ts';
import { StyleItem } from './style_item.tsx';

const register = (element: HTMLElement | null) => {
  if (element) register_dom_element('style_panel', element);
};

/** The costumes of the selected actor, or the backgrounds of the scene, beside the list of actors. */
export function StylePanel({ visible }: { visible: boolean }) {
  const entity = useAppSelector((state) => get_current_entity(state.theatre_state));
  const is_scene = useAppSelector((state) => is_scene_selected(state.theatre_state));
  const styles = useAppSelector((state) => state.theatre_state.styles);
  const is_guided = useAppSelector((state) => Boolean(state.tutorial_state.guide_v2));
  const is_taken = useStyleConflict(visible ? entity?.id : undefined);
  const list = useRef<HTMLOListElement>(null);
  const guide = useDragSort(list, {
    item: '.style-item',
    except: 'input, .style-tools',
    on_start: () => project_doc_ops.user.set_current_drag('style'),
    on_sort(from, to) {
      report_click('造型栏-调整排序');
      if (entity) project_doc_ops.style.move_style(entity.id, from, to);
    },
  });
  const shown = visible ? (entity?.styles.flatMap((id) => styles[id] ?? []) ?? []) : [];

  const open_menu = (event: MouseEvent) => {
    if (!entity) return;
    const menu_items = get_add_menu(entity.id, is_scene);
    app_store.dispatch(show_context_menu({ ...beside(event.currentTarget), menu_items, enable_mouse_event: true }));
  };
  return (
    <aside className={class_names('style-panel', visible && 'open')} ref={register}>
      <ol className="styles-dragging-container scroll-edges" ref={list} inert={is_taken}>
        {entity &&
          shown.map((style, index) => (
            <LazyRow
              key={style.id}
              index={index}
              is_selected={style.id === entity.current_style_id}
              className="style-item"
            >
              <StyleItem
                style={style}
                number={index + 1}
                owner={{ id: entity.id, is_scene }}
                is_current={style.id === entity.current_style_id}
                is_only={shown.length < 2}
                is_locked={is_guided}
              />
            </LazyRow>
          ))}
        {guide}
      </ol>
      <LegacyButton
        type="dark"
        classnames="add-style"
        width={108}
        height={32}
        tooltip="sidebar/add_style"
        aria-haspopup="menu"
        disable={is_guided || is_taken}
        data_report="造型栏-添加造型"
        on_click={open_menu}
      >
        <Icon id="#iconicon_add" size={16} />
      </LegacyButton>
      {is_taken && <CollRoadblock />}
    </aside>
  );
}
