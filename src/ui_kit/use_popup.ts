import { useEffect, useEffectEvent } from 'react';
import { usePressOutside } from './use_press_outside.ts';

/** Gives the ref for the element of a pop-up; a press anywhere else closes it, and so does Escape, which does no more. */
export function usePopup(is_open: boolean, close: () => void) {
  const on_key = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.isComposing) return;
    event.stopPropagation();
    close();
  });
  useEffect(() => {
    if (!is_open) return;
    const listening = new AbortController();
    document.addEventListener('keydown', (event) => on_key(event), { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [is_open]);
  return usePressOutside(is_open, close);
}
