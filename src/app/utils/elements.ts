import { sleep } from './sleep.ts';

export function stop_event(event: Pick<Event, 'stopPropagation' | 'preventDefault'>) {
  event.stopPropagation();
  event.preventDefault();
}

/** Whether the keys typed there are text. */
export const is_text_field = (element: EventTarget | null) =>
  element instanceof HTMLElement && element.matches('input, textarea, [contenteditable]');

/** Lets go of a key that some part of the page still takes for pressed. */
export function dispatch_escape_keyup(key = 'Escape') {
  document.dispatchEvent(new KeyboardEvent('keyup', { key, code: key }));
}

/** Scrolls just far enough to show the element. */
export function scroll_into_parent_view(element: HTMLElement, container = element.parentElement) {
  if (!container) return;
  const [inner, outer] = [element.getBoundingClientRect(), container.getBoundingClientRect()];
  if (inner.top < outer.top) container.scrollTop -= outer.top - inner.top;
  else if (inner.bottom > outer.bottom) container.scrollTop += inner.bottom - outer.bottom;
}

/** True when a scrolled list shows its end, but for `tolerance` pixels. */
export const is_near_bottom = ({ scrollHeight, scrollTop, clientHeight }: Element, tolerance = 10) =>
  scrollHeight - scrollTop - clientHeight <= tolerance;

/** Takes the element off the page for a moment: it is laid out again, and its animations start again. */
export async function refresh_element({ style }: HTMLElement) {
  const { display } = style;
  style.display = 'none';
  await sleep(50);
  style.display = display;
}
