/**
 * Of quick presses at one place only the first one clicks: nobody has seen yet what it did, and whoever hammers on a button
 * wants it once. `onDoubleClick` hears of the second, and a button that is told `on_each_press` of all. What comes under the
 * pointer meanwhile gets none of them.
 */

/** A press so soon (ms) after another one, and so close to it (page pixels), is a quick one. */
const QUICK = { time: 350, distance: 10 };
/** These are pressed as a whole, whatever is drawn in them. */
const CONTROLS = 'a, button, canvas, input, label, select, textarea, [role], [tabindex]';

type Press = {
  start: PointerEvent;
  /** What the first of the quick presses has hit: the others are meant for it, too. */
  target: Element | null;
  /** Its number among the quick presses. */
  count: number;
  /**
   * Its number as the browser counts: anew after three, and when the mouse has moved a little. 0 if it was not told, as for a
   * button that is disabled while it works.
   */
  detail: number;
  is_nobodys: boolean;
};

let press: Press | undefined;
let last: Press | undefined;

function hit_by({ clientX, clientY }: MouseEvent) {
  const element = document.elementFromPoint(clientX, clientY);
  return element?.closest(CONTROLS) ?? element;
}

const distance = (a: MouseEvent, b: MouseEvent) => Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY);

/** Whether the latest press came quickly after another one. */
export const is_second_press = () => press !== undefined && press.count > 1;

function begin_press(start: PointerEvent) {
  if (!start.isPrimary) return;
  last = press;
  press = undefined;
  if (start.button !== 0) return;
  const hit = hit_by(start);
  const is_quick =
    last !== undefined &&
    start.timeStamp - last.start.timeStamp < QUICK.time &&
    distance(start, last.start) < QUICK.distance &&
    // Two small things may lie so close to each other.
    (hit === last.target || hit_by(last.start) !== last.target);
  const { target, count } = (is_quick && last) || { target: hit, count: 0 };
  press = { start, target, count: count + 1, detail: 0, is_nobodys: hit !== target };
  if (press.is_nobodys) start.stopPropagation();
}

function pass_on(event: MouseEvent) {
  // A key, or the program itself, has made this click.
  if (!press || event.detail === 0) return;
  press.detail = event.detail;
  if (event.type === 'mousedown') {
    const hit = hit_by(press.start);
    // What a tap has opened under the finger is not what it has hit.
    if (press.start.pointerType === 'touch') press.is_nobodys ||= hit !== press.target;
    // The system's own double click may be a faster one: then the browser counts anew although nothing has moved.
    else if (press.detail === 1 && last?.detail && last.detail < 3 && distance(press.start, last.start) < 1)
      press = { ...press, target: hit, count: 1, is_nobodys: false };
  }
  const button = (event.target as Element).closest('button');
  const is_repeated =
    event.type === 'click'
      ? press.count > 1 && !button?.hasAttribute('data-each-press')
      : event.type === 'dblclick' && press.count > 2;
  const is_dropped = press.is_nobodys || is_repeated;
  if (is_dropped) event.stopPropagation();
  // Nor may a button take the keys from where its first press has led them.
  if (is_dropped || (event.type === 'mousedown' && press.count > 1 && button)) event.preventDefault();
}

/** Marks a button that is pressed as often as its step is wanted: back in history, to a larger view, or a note. */
export const EACH_PRESS = { 'data-each-press': true };
export const on_each_press = (step: () => void) => ({ onClick: step, ...EACH_PRESS });

export function install_double_clicks() {
  window.addEventListener('pointerdown', begin_press, { capture: true });
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const)
    window.addEventListener(type, pass_on, { capture: true });
}
