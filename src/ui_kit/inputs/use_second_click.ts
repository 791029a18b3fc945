import { type MouseEvent, useEffect, useRef } from 'react';

/** So long (ms) a click waits for another one, which would make it a double click. */
const PATIENCE = 300;

/** Calls back when something is clicked once that was chosen before the press: so a name that stands there is edited. */
export function useSecondClick(is_chosen: boolean, on_second_click: () => void) {
  const press = useRef({ was_chosen: false, timer: undefined as ReturnType<typeof setTimeout> | undefined });
  useEffect(() => () => clearTimeout(press.current.timer), []);
  return {
    onMouseDown: () => {
      press.current.was_chosen = is_chosen;
    },
    onClick: ({ detail }: MouseEvent) => {
      // The click that a key makes counts no presses.
      if (detail === 0 || !press.current.was_chosen) return;
      const timer = setTimeout(on_second_click, PATIENCE);
      press.current.timer = timer;
      // The rest of a double click, or whoever has gone on to something else.
      for (const event of ['pointerdown', 'keydown'])
        window.addEventListener(event, () => clearTimeout(timer), { once: true, capture: true });
    },
  };
}
