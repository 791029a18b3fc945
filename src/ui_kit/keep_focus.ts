import { type KeyboardEvent, type RefObject, useEffect, useInsertionEffect, useLayoutEffect, useRef } from 'react';
import { return_to } from '#app/utils/finish_typing.ts';

const focusable = ':is(a[href], button, input, textarea, select, [tabindex]):not(:disabled, [tabindex="-1"])';

/** The shown dialogs, menus and painters, in the order in which they came. */
const layers: RefObject<HTMLElement | null>[] = [];

/** The `z-index` by which an element lies over the rest of the page: that of the outermost layer around it. */
function height_of(element: Element | null): number {
  if (!element) return 0;
  return height_of(element.parentElement) || Number(getComputedStyle(element).zIndex) || 0;
}

/** What the user sees on top has the keys: the highest layer, and of equal ones the latest. */
function top_layer(): HTMLElement | undefined {
  let top: HTMLElement | undefined;
  for (const { current } of layers) if (current && (!top || height_of(current) >= height_of(top))) top = current;
  return top;
}

export const has_keys = (layer: HTMLElement | null) => layer !== null && top_layer() === layer;

/** Whether a dialog or the like has come over an element: keys are not meant for it then. */
export function is_covered(element: Element | null) {
  const top = top_layer();
  return top !== undefined && !top.contains(element) && height_of(top) >= height_of(element);
}

/** Brings the keyboard into an element while it is shown and on top, and back to where it was. */
export function useOwnFocus(element: RefObject<HTMLElement | null>, is_shown: boolean) {
  const before = useRef<Element>(null);
  // Earlier than any other effect: a field in the element may take the focus by itself.
  useInsertionEffect(() => {
    if (is_shown) before.current = document.activeElement;
  }, [is_shown]);
  useLayoutEffect(() => {
    if (!is_shown) return;
    layers.push(element);
    return () => void layers.splice(layers.indexOf(element), 1);
  }, [element, is_shown]);
  useEffect(() => {
    if (!is_shown) return;
    const top = top_layer();
    if (!top?.contains(document.activeElement)) {
      // A menu that has made way for this element has given the focus back by now.
      if (top === element.current) before.current = document.activeElement;
      top?.focus({ preventScroll: true });
    }
    // A list entry that is removed with the focus in it, or a pressed button that is disabled while something is done,
    // would leave the keys to the page below.
    const fetch_back = () => {
      if (document.activeElement?.matches('body, :disabled') && has_keys(element.current))
        element.current?.focus({ preventScroll: true });
    };
    // From one field to the next the focus is nowhere for a moment, in which what the first has to say may be drawn.
    let is_on_way = false;
    const watcher = new MutationObserver(() => (is_on_way ? setTimeout(fetch_back) : fetch_back()));
    const on_way = ({ type, relatedTarget }: FocusEvent) => {
      is_on_way = type === 'blur' && relatedTarget !== null;
    };
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    for (const event of ['blur', 'focus'] as const) element.current?.addEventListener(event, on_way, options);
    if (element.current)
      watcher.observe(element.current, { childList: true, attributeFilter: ['disabled'], subtree: true });
    return () => {
      listening.abort();
      watcher.disconnect();
      if (document.activeElement !== document.body) return;
      // Another dialog may have come meanwhile, under this one.
      const next = top_layer();
      const place = !next || next.contains(before.current) ? before.current : next;
      if (place instanceof HTMLElement) return_to(place);
    };
  }, [element, is_shown]);
}

/** Lets the Tab key go round inside an element. */
export function keep_tab_inside(event: KeyboardEvent<HTMLElement>) {
  if (event.key !== 'Tab') return;
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>(focusable)].filter((stop) =>
    stop.checkVisibility({ visibilityProperty: true }),
  );
  const is_leaving = document.activeElement === (event.shiftKey ? stops[0] : stops.at(-1));
  if (stops.length && !is_leaving && document.activeElement !== event.currentTarget) return;
  event.preventDefault();
  stops.at(event.shiftKey ? -1 : 0)?.focus();
}
