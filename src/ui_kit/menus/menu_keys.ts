/** The items of one menu, without those of its sub menus. */
const items_of = (menu: Element) =>
  [...menu.querySelectorAll<HTMLElement>('[role^="menuitem"]')].filter(
    (item) => item.closest('[role="menu"]') === menu,
  );

export const focus_first_item = (menu: Element) => items_of(menu)[0]?.focus();

/** Moves through a menu with the arrow keys, Home and End; Enter and the space bar choose. True when the key was one. */
export function move_by_key(menu: Element, key: string): boolean {
  const items = items_of(menu);
  const index = items.indexOf(document.activeElement as HTMLElement);
  const targets: Record<string, HTMLElement | undefined> = {
    ArrowDown: items[(index + 1) % items.length],
    ArrowUp: items.at(index <= 0 ? -1 : index - 1),
    Home: items[0],
    End: items.at(-1),
  };
  if (key in targets) targets[key]?.focus();
  else if ((key === 'Enter' || key === ' ') && index >= 0) items[index]?.click();
  else return false;
  return true;
}

/** What the keyboard reaches in the element that holds the menu, or that element itself. */
export function opener_of(menu: Element) {
  const parent = menu.parentElement;
  const around = parent ? [parent, ...parent.querySelectorAll<HTMLElement>('*')] : [];
  return around.find((element) => element.matches('button, [tabindex]') && !menu.contains(element));
}
