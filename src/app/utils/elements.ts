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
