/** A list to choose from, in the place for pop-ups. Menus of a right click and of fields are made of it. */
import { widget_div } from './widget_div.ts';

type Item = { text: string; enabled?: boolean; attr?: Record<string, string>; choose: () => void };

/** An entry. Choosing it closes the menu first. */
export function make_menu_item(owner: unknown, { text, enabled = true, attr = {}, choose }: Item) {
  const item = document.createElement('div');
  item.className = 'blocklyMenuItem';
  item.setAttribute('role', 'menuitem');
  item.textContent = text;
  item.tabIndex = -1;
  for (const name in attr) item.setAttribute(name, attr[name] ?? '');
  if (!enabled) {
    item.setAttribute('aria-disabled', 'true');
    return item;
  }
  item.addEventListener('click', () => {
    widget_div.hide_if_owner(owner);
    choose();
  });
  return item;
}

/** `place` puts the finished menu where it belongs. */
export function open_menu(owner: unknown, items: HTMLElement[], place: () => void) {
  const menu = document.createElement('div');
  menu.className = 'blocklyContextMenu';
  menu.setAttribute('role', 'menu');
  menu.tabIndex = -1;
  menu.append(...items);
  menu.addEventListener('keydown', (key) => press_key(owner, menu, key));
  menu.addEventListener('contextmenu', (again) => again.preventDefault());

  // A press anywhere else closes the menu before it means anything there.
  const close = (press: Event) => {
    if (!menu.contains(press.target as Node)) widget_div.hide_if_owner(owner);
  };
  window.addEventListener('pointerdown', close, { capture: true });
  window.addEventListener('blur', close);
  widget_div.show(owner, () => {
    window.removeEventListener('pointerdown', close, { capture: true });
    window.removeEventListener('blur', close);
  });
  widget_div.DIV.append(menu);
  place();
  (menu.querySelector<HTMLElement>('[aria-current]') ?? menu).focus({ preventScroll: true });
}

function press_key(owner: unknown, menu: HTMLElement, event: KeyboardEvent) {
  const items = [...menu.querySelectorAll<HTMLElement>('[role=menuitem]:not([aria-disabled])')];
  const at = items.indexOf(document.activeElement as HTMLElement);
  const go = (step: number) => items.at((at + step) % items.length)?.focus();
  const close = () => widget_div.hide_if_owner(owner);
  const actions: Record<string, () => void> = {
    ArrowDown: () => go(1),
    ArrowUp: () => go(at < 0 ? 0 : -1),
    Enter: () => items[at]?.click(),
    Escape: close,
    Tab: close,
  };
  const action = actions[event.key];
  if (action) {
    event.preventDefault();
    event.stopPropagation();
    action();
  }
}
