import { clamp } from '#app/utils/numbers.ts';

/** From one scene button to the next. */
const BUTTON_STEP = 44;
/** So far from the strip's edge a button is to stand. */
const EDGE = 2;
/** A rest behind the right edge that is no button. */
const TOLERANCE = 8;

type Strip = { scrollLeft: number; clientWidth: number; scrollWidth: number };

/** Which ends of the strip have more buttons. */
export function hidden_ends({ scrollLeft, clientWidth, scrollWidth }: Strip) {
  if (scrollWidth <= clientWidth) return { before: false, after: false };
  const before = scrollLeft > EDGE;
  return { before, after: !before || scrollWidth - clientWidth - scrollLeft > TOLERANCE };
}

/** Where the strip is to stand after a step of half its width, with whole buttons at the end it moves to. */
export function scroll_target({ scrollLeft, clientWidth, scrollWidth }: Strip, direction: 1 | -1) {
  const to = scrollLeft + (direction * (clientWidth - EDGE)) / 2;
  const target =
    direction < 0
      ? Math.floor(to / BUTTON_STEP) * BUTTON_STEP + EDGE
      : Math.ceil((to + clientWidth) / BUTTON_STEP) * BUTTON_STEP + EDGE - clientWidth;
  return to < 0 ? 0 : clamp(target, 0, scrollWidth - clientWidth);
}
