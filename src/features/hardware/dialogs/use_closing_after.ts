import { useEffect, useEffectEvent } from 'react';

/** Closes a dialog `delay` ms after it is done, so that its last words can be read. */
export function useClosingAfter(is_done: boolean, delay: number, close: () => void) {
  const on_time = useEffectEvent(close);
  useEffect(() => {
    if (!is_done) return;
    const timer = setTimeout(on_time, delay);
    return () => clearTimeout(timer);
  }, [is_done, delay]);
}
