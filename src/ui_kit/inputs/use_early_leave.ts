import { type RefObject, useEffect } from 'react';

/**
 * Lets a field of a panel take its value before a press elsewhere does anything: what is pressed may select another
 * actor, and the value belongs to this one.
 */
export function useEarlyLeave(panel: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const leave_field = ({ target }: PointerEvent) => {
      const field = document.activeElement;
      const is_field = field instanceof HTMLInputElement && panel.current?.contains(field);
      if (is_field && !field.parentElement?.contains(target as Node)) field.blur();
    };
    window.addEventListener('pointerdown', leave_field, true);
    return () => window.removeEventListener('pointerdown', leave_field, true);
  }, [panel]);
}
