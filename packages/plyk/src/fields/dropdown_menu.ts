/** The engine's own menu of a dropdown field. Programs with a menu of their own open that instead. */

import { resolve_messages } from '../definitions/messages.ts';
import { svg_element } from '../drawing/svg.ts';
import { make_menu_item, open_menu } from '../page/menu_list.ts';
import { widget_div } from '../page/widget_div.ts';
import { type DropdownOption, type OptionIcon, read_choice } from './dropdown_options.ts';

type Dropdown = { value: string; options: DropdownOption[]; choose: (value: string) => void };

/** `frame` is what the menu belongs to, in px of the window. */
export function open_dropdown_menu(owner: unknown, dropdown: Dropdown, frame: DOMRect) {
  const make_items = (option: DropdownOption): HTMLElement[] => {
    const choice = read_choice(option);
    if (choice) {
      const { text, value, icon, enabled } = choice;
      const item = make_menu_item(owner, {
        text: resolve_messages(text),
        ...(enabled !== undefined && { enabled }),
        ...(value === dropdown.value && { attr: { 'aria-current': 'true' } }),
        choose: () => dropdown.choose(value),
      });
      if (icon) item.prepend(draw_icon(icon));
      return [item];
    }
    const element = document.createElement('div');
    element.className = 'options' in option ? 'blocklyMenuGroup' : 'blocklyMenuLine';
    if (!('options' in option)) return [element];
    element.textContent = resolve_messages(option.name);
    return [element, ...option.options.flatMap(make_items)];
  };
  open_menu(owner, dropdown.options.flatMap(make_items), () => widget_div.position_beside(frame));
}

/** Of an icon that gives no size. */
export const ICON_SIZE = 20;

/** The same drawing may stand in a menu and on many blocks, so each gets a copy. */
export function draw_icon(
  { src, width = ICON_SIZE, height = ICON_SIZE, margin_right = 8 }: OptionIcon,
  parent?: Element,
) {
  const icon = svg_element('svg', { width, height }, parent);
  icon.style.marginRight = `${margin_right}px`;
  if (typeof src === 'string') svg_element('image', { href: src, width, height }, icon);
  else icon.append(src.cloneNode(true));
  return icon;
}
