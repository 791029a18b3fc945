import type { MouseEvent, ReactNode, RefObject } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';

type ListItemProps = {
  class_name?: string;
  id: string;
  is_selected: boolean;
  /** Its details are unfolded. */
  is_editing?: boolean;
  select: (id: string) => void;
  name_input: RefObject<HTMLInputElement | null>;
  /** The first entry of the context menu, which also focuses `name_input`. */
  rename_entry: { text: string; data_report?: string };
  more_entries?: IntlMenuEntry[];
  children: ReactNode;
};

/** An item of a `ListPanel` that can be selected and renamed. */
export function ListItem(props: ListItemProps) {
  const { class_name, id, is_selected, is_editing, select, name_input, rename_entry, more_entries = [] } = props;
  // Once the menu has closed.
  const start_renaming = () => void setTimeout(() => name_input.current?.focus());
  const open_menu = (event: MouseEvent) => {
    event.preventDefault();
    if (is_editing || document.activeElement === name_input.current) return;
    select(id);
    const menu_items = [{ ...rename_entry, on_click: start_renaming }, ...more_entries];
    app_store.dispatch(show_context_menu({ x: event.pageX, y: event.pageY, menu_items }));
  };
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: what the keyboard needs has its own buttons
    <li
      className={class_names('list-item', class_name, is_selected && 'selected', is_editing && 'editing')}
      onClick={() => !is_selected && select(id)}
      onContextMenu={open_menu}
    >
      {props.children}
    </li>
  );
}
