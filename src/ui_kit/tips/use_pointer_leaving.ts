import { type RefObject, useLayoutEffect } from 'react';

/** Tells also when an element goes out of sight under the pointer, as the buttons of a card do: it gets no event then. */
export function usePointerLeaving(element: RefObject<Element | null>, is_inside: boolean, on_leave: () => void) {
  useLayoutEffect(() => {
    if (!is_inside) return;
    // A wrap without a box of its own is seen as long as what it holds.
    if (element.current?.firstElementChild?.getClientRects().length === 0) return on_leave();
    const check = ({ target }: Event) => element.current?.contains(target as Node) || on_leave();
    document.addEventListener('pointerover', check, true);
    return () => document.removeEventListener('pointerover', check, true);
  });
}
