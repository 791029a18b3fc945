/** What all pop-ups of fields have in common: where they stand, and what ends them. */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { clamp } from '#app/utils/numbers.ts';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';
import { Plyk } from '#plyk';

/** Kept free at the edges of the window. */
const EDGE = 8;

/** The field that owns the place for pop-ups closes its own with it. */
export const close_popup = () => Plyk.widget_div.hide();

/**
 * Puts an element beside its field, as large as the blocks are, and into the window as far as it fits. It begins where
 * the field does, or has its middle where the field has it.
 */
export function usePlaceBeside(
  { position, block_info }: Pick<WidgetRequest, 'position' | 'block_info'>,
  side: 'start' | 'middle' = 'start',
) {
  const element = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const popup = element.current;
    if (!popup) return;
    const { top: below = Number.POSITIVE_INFINITY, bottom: above = Number.POSITIVE_INFINITY } = position;
    const fits_below = below + popup.offsetHeight * block_info.scale <= innerHeight - EDGE;
    const is_below = fits_below || below <= above;
    const room = innerHeight - EDGE - (is_below ? below : above);
    // Lists scroll where they have no room; what can't scroll is not enlarged as much.
    popup.style.setProperty('--room', `${room / block_info.scale}px`);
    const scale = clamp(room / popup.offsetHeight, 1, block_info.scale);
    const [width, height] = [popup.offsetWidth * scale, popup.offsetHeight * scale];
    // One that would pass the window's right edge ends with its field instead.
    const room_left = block_info.field_width - width;
    const shift = side === 'middle' ? room_left / 2 : position.left + width > innerWidth ? room_left : 0;
    const top = is_below ? below : innerHeight - above - height;
    popup.style.scale = String(scale);
    popup.style.left = `${clamp(position.left + shift, EDGE, Math.max(EDGE, innerWidth - width - EDGE))}px`;
    popup.style.top = `${clamp(top, EDGE, Math.max(EDGE, innerHeight - height - EDGE))}px`;
  }, [position, block_info, side]);
  return element;
}

/**
 * Gives a pop-up the keys, and ends it when something else is pressed or scrolled, or the window changes. `press_key`
 * uses a key, and tells whether it did.
 */
export function useClosing(element: RefObject<HTMLElement | null>, press_key?: (event: KeyboardEvent) => boolean) {
  const use_key = useEffectEvent((event: KeyboardEvent) => {
    if (press_key?.(event)) return true;
    if (event.key !== 'Escape' && event.key !== 'Enter') return false;
    close_popup();
    return true;
  });
  useLayoutEffect(() => {
    const popup = element.current;
    const focused_before = document.activeElement as SVGElement | null;
    popup?.focus({ preventScroll: true });
    return () => {
      if (popup?.contains(document.activeElement)) focused_before?.focus({ preventScroll: true });
    };
  }, [element]);
  useEffect(() => {
    const ended = new AbortController();
    const on = <K extends keyof WindowEventMap>(name: K, listener: (event: WindowEventMap[K]) => void) =>
      window.addEventListener(name, listener, { capture: true, signal: ended.signal });
    const close_outside = ({ target }: Event) => {
      if (!element.current?.contains(target as Node)) close_popup();
    };
    // A press on a block closes it too: the workspace has to know then which field was open.
    on('pointerdown', (event) => (event.target as Element).closest('.blocklyBlock') || close_outside(event));
    on('wheel', close_outside);
    on('resize', close_popup);
    on('keydown', (event) => {
      if (event.ctrlKey || event.metaKey) {
        // The workspace undoes; in a field of the pop-up the browser does.
        if (event.code === 'KeyZ' && !(event.target instanceof HTMLInputElement)) close_popup();
      } else if (use_key(event)) {
        event.preventDefault();
        event.stopPropagation();
      }
    });
    return () => ended.abort();
  }, [element]);
}
