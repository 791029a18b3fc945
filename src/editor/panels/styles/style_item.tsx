import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { scroll_into_parent_view, stop_event } from '#app/utils/elements.ts';
import { get_style_picture } from '#assets/resources/style_url_registry.ts';
import { set_entity_current_style } from '#document/entities/styles.ts';
import type { StyleSummary } from '#document/theatre/theatre_records.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { has_painter, paint_style } from '../open_painter.ts';
import { EntityNameInput } from '../sprites/entity_name_input.tsx';
import { copy_style, remove_style, rename_style } from './style_commands.ts';

type StyleItemProps = {
  style: StyleSummary;
  number: number;
  owner: { id: string; is_scene: boolean };
  is_current: boolean;
  is_only: boolean;
  is_locked: boolean;
};

export function StyleItem({ style, number, owner, is_current, is_only, is_locked }: StyleItemProps) {
  const { id, name } = style;
  const item = useRef<HTMLLIElement>(null);
  const [is_renaming, set_renaming] = useState(false);
  const [is_copying, set_copying] = useState(false);
  useEffect(() => {
    if (is_current && item.current) scroll_into_parent_view(item.current);
  }, [is_current]);

  const select = () => {
    report_click('造型栏-选中造型');
    set_entity_current_style(owner.id, id);
  };
  const paint = () => {
    if (!is_current) select();
    paint_style(owner.id, owner.is_scene, id);
  };
  const copy = async () => {
    set_copying(true);
    await copy_style(owner.id, style);
    set_copying(false);
  };
  const rename = () => set_renaming(true);
  const open_menu = (event: MouseEvent) => {
    stop_event(event);
    if (is_renaming) return;
    const entry = { text: 'sprites/context_menu/change_name', data_report: '造型栏-右键改名', on_click: rename };
    app_store.dispatch(show_context_menu({ x: event.pageX, y: event.pageY, menu_items: [entry] }));
  };
  return (
    <li
      ref={item}
      className={class_names('style-item', is_current && 'style_item_selected')}
      onMouseDown={() => !is_current && select()}
      onContextMenu={open_menu}
    >
      <span className="style-number">{number}</span>
      <button
        type="button"
        className="style-image"
        aria-label={name}
        aria-pressed={is_current}
        onClick={() => !is_current && select()}
      >
        <img src={get_style_picture(id)} alt="" decoding="async" draggable={false} />
      </button>
      <EntityNameInput
        name={name}
        panel="造型栏"
        is_editing={is_renaming}
        is_selected={is_current}
        on_edit={rename}
        on_leave={() => set_renaming(false)}
        rename={(typed) => rename_style(owner.id, id, typed)}
      />
      {!is_renaming && !is_locked && (
        <div className="style-tools">
          <Tool
            name="sprites/context_menu/copy"
            report="复制造型"
            icon="#iconicon_fuzhi"
            disabled={is_copying}
            on_click={copy}
          />
          {has_painter() && (
            <Tool name="sprites/style_panel/painter" report="画板编辑" icon="#iconicon_bianji" on_click={paint} />
          )}
          {!is_only && (
            <Tool
              name="sprites/delete/delete"
              report="删除造型"
              icon="#iconicon_close"
              on_click={() => remove_style(owner.id, style)}
            />
          )}
        </div>
      )}
    </li>
  );
}

type ToolProps = {
  name: string;
  report: string;
  icon: string;
  disabled?: boolean;
  on_click: (event: MouseEvent) => void;
};

function Tool({ name, report, icon, disabled, on_click }: ToolProps) {
  const text = useText();
  return (
    <button
      type="button"
      aria-label={text(name)}
      title={text(name)}
      data-report-click={`造型栏-${report}`}
      disabled={disabled}
      onMouseDown={(event) => event.stopPropagation()}
      onClick={on_click}
    >
      <Icon id={icon} size={14} />
    </button>
  );
}
