import type { MouseEvent } from 'react';

/**
 * For what must not happen twice, or unseen, because of a double click: a download, a start whose button then stops, a
 * tile that would be chosen and given up, a removal after which the next item slides under the pointer, or a button that
 * takes the place of the clicked one.
 */
export const on_first_click = (action: () => void) => (event: MouseEvent) => {
  if (event.detail < 2) action();
};

/** Who clicks twice in a menu or dialog does not mean what comes to light when that has closed. */
export function end_double_click(layer: Element) {
  const listening = new AbortController();
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) {
    const end = (event: globalThis.MouseEvent) => {
      if (event.detail < 2) return listening.abort();
      if (layer.contains(event.target as Node)) return;
      event.stopPropagation();
      // The answer may have given the focus to a field.
      event.preventDefault();
    };
    window.addEventListener(type, end, { capture: true, signal: listening.signal });
  }
}
