import { type RefObject, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { is_covered } from '../keep_focus.ts';
import { focus_first_item } from './menu_keys.ts';
import { follow_to_menu, is_on_way, is_on_way_beside, open_unless_passed } from './way_to_menu.ts';

export const MenuShowMode = { HOVER: 'onParentHover', CLICK: 'onParentClick', ALWAYS: 'always' } as const;
export type MenuShowMode = (typeof MenuShowMode)[keyof typeof MenuShowMode];

/**
 * Shows a menu when the element that holds it is entered by the pointer or clicked, or opened by a key, and hides it
 * when the pointer or the keyboard leaves that element.
 */
export function useOpeningByParent(
  menu: RefObject<HTMLElement | null>,
  mode: MenuShowMode | 'subMenu',
  set_is_shown: (is_shown: boolean) => void,
) {
  const stop_listening = useRef(() => {});
  useLayoutEffect(() => {
    // A menu that is made permanent by a click still goes when the pointer leaves: its listeners stay.
    if (mode === MenuShowMode.ALWAYS) return;
    const element = menu.current;
    const parent = element?.parentElement;
    if (!parent) return;
    stop_listening.current();
    const listening = new AbortController();
    stop_listening.current = () => listening.abort();

    const opening_key = mode === 'subMenu' ? 'ArrowRight' : 'ArrowDown';
    const on = <E extends keyof HTMLElementEventMap>(event: E, listener: (event: HTMLElementEventMap[E]) => void) =>
      parent.addEventListener(event, listener, { signal: listening.signal });

    const open_by_key = () => {
      flushSync(() => set_is_shown(true));
      focus_first_item(element);
    };
    const open = ({ target, type, detail }: MouseEvent) => {
      if (element.contains(target as Node)) return;
      // The click that a key makes counts no presses.
      if (type === 'click' && detail === 0) open_by_key();
      else set_is_shown(true);
    };
    // A finger that taps again, or a mouse that has not moved since the menu closed, enters nothing.
    on('click', open);
    // Escape may have ended this mode while the pointer passed.
    if (mode !== MenuShowMode.CLICK)
      on('mouseenter', (event) => open_unless_passed(parent, () => listening.signal.aborted || open(event)));
    // Not `mouseleave`: a mouse that rests elsewhere would close what a finger has just opened.
    on('pointerleave', (event) => {
      if (event.pointerType === 'touch') return;
      const is_way = mode === 'subMenu' ? is_on_way_beside : is_on_way;
      if (!element.checkVisibility()) set_is_shown(false);
      else follow_to_menu(parent, element, event, is_way, () => set_is_shown(false));
    });
    const close_outside = ({ target }: Event) => parent.contains(target as Node) || set_is_shown(false);
    document.addEventListener('pointerdown', close_outside, { capture: true, signal: listening.signal });
    // The menu hears its own keys; after a click the focus is still outside it. What was open before stays.
    const close_by_key = (event: KeyboardEvent) => {
      if (event.key !== 'Escape' || element.contains(event.target as Node) || is_covered(parent)) return;
      if (element.checkVisibility()) event.stopPropagation();
      set_is_shown(false);
    };
    document.addEventListener('keydown', close_by_key, { capture: true, signal: listening.signal });
    on('focusout', ({ relatedTarget }) => {
      if (relatedTarget && !parent.contains(relatedTarget as Node)) set_is_shown(false);
    });
    on('keydown', (event) => {
      if (element.contains(event.target as Node) || ![opening_key, 'Enter', ' '].includes(event.key)) return;
      event.preventDefault();
      event.stopPropagation();
      open_by_key();
    });
  }, [menu, mode, set_is_shown]);
  useLayoutEffect(() => () => stop_listening.current(), []);
}
