import { useEffect, useEffectEvent, useRef } from 'react';

/** Gives the ref for an element; while `isOpen`, a press anywhere else calls `close`. */
export function usePressOutside(isOpen: boolean, close: () => void) {
  const element = useRef<HTMLDivElement>(null);
  const onPress = useEffectEvent(({ target }: PointerEvent) => {
    if (!element.current?.contains(target as Node)) close();
  });
  useEffect(() => {
    if (!isOpen) return;
    const listening = new AbortController();
    document.addEventListener('pointerdown', (event) => onPress(event), { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [isOpen]);
  return element;
}
