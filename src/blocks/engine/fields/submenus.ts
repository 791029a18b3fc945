import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { is_on_way, type Point } from './way_to_submenu.ts';

/** So long a mouse rests on the entry of another submenu before that opens. */
const REST = 300;

/** `has_keys`: it was opened by a key, which then goes on in it. */
type Submenu = { key: number; has_keys: boolean };

/**
 * Which menu inside a menu is open. A mouse that heads for it crosses other entries, and may even leave the menu: it
 * stays open until another entry is meant. Entries with a submenu bear its key as `data-submenu`.
 */
export function useSubmenus() {
  const [open, set_open] = useState<Submenu>();
  /** Where the mouse was last on the entry of the open submenu. */
  const from = useRef<Point>({ x: 0, y: 0 });
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(waiting.current), []);

  const follow_mouse = ({ currentTarget: menu, target, clientX: x, clientY: y, pointerType }: PointerEvent) => {
    if (pointerType !== 'mouse') return;
    clearTimeout(waiting.current);
    const entry = [...menu.children].find((child) => child.contains(target as Node));
    const submenu = entry?.getAttribute('data-submenu');
    const key = submenu ? Number(submenu) : undefined;
    if (key !== undefined && key === open?.key) {
      from.current = { x, y };
      return;
    }
    const opened = menu.querySelector('[data-submenu] > [role=menu]')?.getBoundingClientRect();
    const take = () => {
      from.current = { x, y };
      set_open(key === undefined ? undefined : { key, has_keys: false });
    };
    if (!opened || !is_on_way(from.current, { x, y }, opened)) take();
    else if (key !== undefined) waiting.current = setTimeout(take, REST);
  };
  return { open, set_open, follow_mouse };
}
