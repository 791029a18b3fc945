import type { MenuEntry } from '../injection_options.ts';
import { make_menu_item, open_menu } from './menu_list.ts';
import { widget_div } from './widget_div.ts';

/** The menu of a right click or a long touch. */
class ContextMenu {
  /** Opens at the event's place; without entries nothing opens. */
  show({ clientX, clientY }: MouseEvent, entries: MenuEntry[]) {
    widget_div.hide();
    if (entries.length === 0) return;
    const items = entries.map(({ callback, ...entry }) => make_menu_item(this, { ...entry, choose: callback }));
    open_menu(this, items, () => widget_div.position(clientX, clientY));
  }

  hide() {
    widget_div.hide_if_owner(this);
  }
}

export const context_menu = new ContextMenu();
