import { useEffect, useEffectEvent } from 'react';
import { is_covered } from './keep_focus.ts';
import { usePressOutside } from './use_press_outside.ts';

/** Gives the ref for the element of a pop-up; a press anywhere else closes it, and so does Escape, which does no more. */
export function usePopup(is_open: boolean, close: () => void) {
  const element = usePressOutside(is_open, close);
  const on_key = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || is_covered(element.current)) return;
    event.stopPropagation();
    close();
  });
  useEffect(() => {
    if (!is_open) return;
    const listening = new AbortController();
    document.addEventListener('keydown', (event) => on_key(event), { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [is_open]);
  return element;
}
