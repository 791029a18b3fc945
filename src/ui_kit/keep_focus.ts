import { type KeyboardEvent, type RefObject, useEffect, useInsertionEffect, useRef } from 'react';

const focusable = ':is(a[href], button, input, textarea, select, [tabindex]):not(:disabled, [tabindex="-1"])';

/** Brings the keyboard into an element while it is shown, and back to where it was. */
export function useOwnFocus(element: RefObject<HTMLElement | null>, is_shown: boolean) {
  const before = useRef<Element>(null);
  // Earlier than any other effect: a field in the element may take the focus by itself.
  useInsertionEffect(() => {
    if (is_shown) before.current = document.activeElement;
  }, [is_shown]);
  useEffect(() => {
    if (!is_shown) return;
    if (!element.current?.contains(document.activeElement)) {
      // A menu that has made way for this element has given the focus back by now.
      before.current = document.activeElement;
      element.current?.focus({ preventScroll: true });
    }
    // A list entry that is removed with the focus in it, or a pressed button that is disabled while something is done,
    // would leave the keys to the page below.
    const watcher = new MutationObserver(() => {
      if (document.activeElement?.matches('body, :disabled')) element.current?.focus({ preventScroll: true });
    });
    if (element.current)
      watcher.observe(element.current, { childList: true, attributeFilter: ['disabled'], subtree: true });
    return () => {
      watcher.disconnect();
      const is_lost = document.activeElement === document.body;
      if (is_lost && before.current instanceof HTMLElement) before.current.focus({ preventScroll: true });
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
