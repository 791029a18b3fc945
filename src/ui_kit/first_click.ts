import type { MouseEvent } from 'react';

/**
 * For what must not happen twice, or unseen, because of a double click: a download, a start whose button then stops, a
 * tile that would be chosen and given up, a removal after which the next item slides under the pointer, or a button that
 * takes the place of the clicked one.
 */
export const on_first_click = (action: () => void) => (event: MouseEvent) => {
  if (event.detail < 2) action();
};

/** As most systems have it: presses so soon after each other (ms), and so close (page pixels), are a double click. */
export const DOUBLE_CLICK = { time: 500, distance: 10 };

/** Who clicks twice in a menu or dialog does not mean what comes to light when that has closed. */
export function end_double_click({ currentTarget: layer, timeStamp, clientX, clientY }: MouseEvent) {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  const is_below = ({ target }: Event) => !layer.contains(target as Node);
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const) {
    const end = (event: globalThis.MouseEvent) => {
      if (event.detail < 2) return listening.abort();
      if (!is_below(event)) return;
      event.stopPropagation();
      // The answer may have given the focus to a field.
      event.preventDefault();
    };
    window.addEventListener(type, end, options);
  }
  // The stage and the blocks go by this event, which counts no clicks.
  const end_press = (press: PointerEvent) => {
    const is_soon = press.timeStamp - timeStamp < DOUBLE_CLICK.time;
    const is_near = Math.hypot(press.clientX - clientX, press.clientY - clientY) < DOUBLE_CLICK.distance;
    if (is_soon && is_near && is_below(press)) press.stopPropagation();
  };
  window.addEventListener('pointerdown', end_press, options);
}
