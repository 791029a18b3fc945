export function stop_event(event: Pick<Event, 'stopPropagation' | 'preventDefault'>) {
  event.stopPropagation();
  event.preventDefault();
}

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

/** Whether the container shows the element's end, or misses it by no more than the tolerance (px). */
export function is_near_bottom(element: Element | null, container: Element | null, tolerance = 10) {
  if (!element || !container) return undefined;
  return container.getBoundingClientRect().bottom - element.getBoundingClientRect().bottom <= tolerance;
}

const REFRESH_TIME = 50;

/** Hides the element for a moment, which makes the page lay it out anew. */
export async function refresh_element(element: HTMLElement | null) {
  if (!element) throw new Error('There is no element to refresh.');
  const { display } = element.style;
  element.style.display = 'none';
  await new Promise((done) => setTimeout(done, REFRESH_TIME));
  element.style.display = display;
}
