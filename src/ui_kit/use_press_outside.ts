import { useEffect, useEffectEvent, useRef } from 'react';

/** Gives the ref for an element; while `is_open`, a press anywhere else calls `close`. */
export function usePressOutside(is_open: boolean, close: () => void) {
  const element = useRef<HTMLDivElement>(null);
  const on_press = useEffectEvent(({ target }: PointerEvent) => {
    if (!element.current?.contains(target as Node)) close();
  });
  useEffect(() => {
    if (!is_open) return;
    const listening = new AbortController();
    document.addEventListener('pointerdown', (event) => on_press(event), { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [is_open]);
  return element;
}
