/*
 * Builds a menu from entries and shows it in the shared `widget_div`, at the pointer. Opening
 * hides what was there, hands over a clean-up step, then adds, places and focuses the menu. From
 * then on a click or a key picks an entry, and both ways run the item's click listener.
 */
import type { MenuEntry } from './injection_options.ts';
import { widget_div } from './widget_div.ts';

/** The menu of a right click or a long touch. */
class ContextMenu {
  /** Opens at the event's place; without entries nothing opens. */
  show(event: MouseEvent, entries: MenuEntry[]) {
    widget_div.hide();
    if (entries.length === 0) return;
    const menu = document.createElement('div');
    menu.className = 'blocklyContextMenu';
    menu.setAttribute('role', 'menu');
    menu.tabIndex = -1;
    menu.append(...entries.map((entry) => this.make_item(entry)));
    menu.addEventListener('keydown', (key) => this.press_key(menu, key));
    menu.addEventListener('contextmenu', (again) => again.preventDefault());

    // A press anywhere else closes the menu before it means anything there.
    const close = (press: Event) => {
      if (!menu.contains(press.target as Node)) this.hide();
    };
    // Capturing on the window runs this before listeners on the pressed element.
    window.addEventListener('pointerdown', close, { capture: true });
    window.addEventListener('blur', close);
    widget_div.show(this, () => {
      // Removal needs the same function and the same capture flag, or the listener would stay.
      window.removeEventListener('pointerdown', close, { capture: true });
      window.removeEventListener('blur', close);
    });
    widget_div.DIV.append(menu);
    widget_div.position(event.clientX, event.clientY);
    // Key presses reach the menu only while focus is inside it.
    menu.focus({ preventScroll: true });
  }

  hide() {
    widget_div.hide_if_owner(this);
  }

  private make_item({ text, enabled, callback, attr = {} }: MenuEntry) {
    const item = document.createElement('div');
    item.className = 'blocklyMenuItem';
    item.setAttribute('role', 'menuitem');
    item.textContent = text;
    item.tabIndex = -1;
    for (const name in attr) item.setAttribute(name, attr[name] ?? '');
    // A disabled item gets no click listener, and the arrow keys skip it by this attribute.
    if (!enabled) {
      item.setAttribute('aria-disabled', 'true');
      return item;
    }
    item.addEventListener('click', () => {
      // Hiding comes first, so it can't close something that the callback opens.
      this.hide();
      callback();
    });
    return item;
  }

  private press_key(menu: HTMLElement, event: KeyboardEvent) {
    const items = [...menu.querySelectorAll<HTMLElement>('[role=menuitem]:not([aria-disabled])')];
    const at = items.indexOf(document.activeElement as HTMLElement);
    // Wraps both ways: of three items, 2 + 1 gives 0, and 0 - 1 gives -1, which `at` reads as the
    // last.
    const go = (step: number) => items.at((at + step) % items.length)?.focus();
    const actions: Record<string, () => void> = {
      ArrowDown: () => go(1),
      // While the menu itself has focus `at` is -1, so a step of 0 already reaches the last item.
      ArrowUp: () => go(at < 0 ? 0 : -1),
      Enter: () => items[at]?.click(),
      Escape: () => this.hide(),
      Tab: () => this.hide(),
    };
    const action = actions[event.key];
    if (action) {
      event.preventDefault();
      event.stopPropagation();
      action();
    }
  }
}

export const context_menu = new ContextMenu();
