import { useEffect, useEffectEvent } from 'react';

/**
 * Calls back for every press that is not within an element that matches the selector, once the grid has heard of it: a
 * press there that closes a popup draws nothing.
 */
export function useOutsidePress(selector: string, on_press: () => void) {
  const tell = useEffectEvent(on_press);
  useEffect(() => {
    const listen = ({ target }: Event) => (target as Element).closest(selector) || tell();
    window.addEventListener('pointerdown', listen);
    return () => window.removeEventListener('pointerdown', listen);
  }, [selector]);
}
