/**
 * The second press of a double click belongs to what the first one hit: `onDoubleClick` hears of it, `onClick` does not.
 * If that has gone, or something else lies over it, nobody gets the press. Each one from the third on counts anew.
 */

/** As most systems have it: presses so soon after each other (ms), and so close (page pixels), are a double click. */
const DOUBLE_CLICK = { time: 500, distance: 10 };
/** These are pressed as a whole, whatever is drawn in them. */
const CONTROLS = 'a, button, canvas, input, label, select, textarea, [role], [tabindex]';

type Press = {
  x: number;
  y: number;
  time: number;
  is_touch: boolean;
  hit: Element | null;
  /** What the press before it hit is hit again, lies there no longer, or lies beside it. */
  first_is: 'hit' | 'gone' | 'beside';
  /** Its number among quick presses. */
  count: number;
  is_nobodys: boolean;
};

let press: Press | undefined;

function hit_at(x: number, y: number) {
  const element = document.elementFromPoint(x, y);
  return element?.closest(CONTROLS) ?? element;
}

const has_gone = ({ x, y, hit }: Press) => hit_at(x, y) !== hit;

const is_second = ({ count, first_is }: Press) => count === 2 && first_is !== 'beside';
const has_lost_first = (press: Press) => is_second(press) && press.first_is === 'gone';

/** Whether the latest press is the second one of a double click. */
export const is_second_press = () => press !== undefined && is_second(press);

/** Pointer events don't count the presses, and a finger's press is counted only after its end: until then, time tells. */
function begin_press(event: PointerEvent) {
  if (!event.isPrimary) return;
  const first = press;
  press = undefined;
  if (event.button !== 0) return;
  const { clientX: x, clientY: y, timeStamp: time, pointerType } = event;
  const hit = hit_at(x, y);
  const first_is = first?.hit === hit ? 'hit' : first && has_gone(first) ? 'gone' : 'beside';
  const is_quick =
    first !== undefined &&
    time - first.time < DOUBLE_CLICK.time &&
    Math.hypot(x - first.x, y - first.y) < DOUBLE_CLICK.distance;
  const count = is_quick ? first.count + 1 : 1;
  press = { x, y, time, is_touch: pointerType === 'touch', hit, first_is, count, is_nobodys: false };
  press.is_nobodys = has_lost_first(press);
  if (press.is_nobodys) event.stopPropagation();
}

function pass_on(event: MouseEvent) {
  // A key, or the program itself, has made this click.
  if (!press || event.detail === 0) return;
  if (event.type === 'mousedown') {
    press.count = event.detail;
    // What a tap has opened under the finger is not what it has hit.
    press.is_nobodys = has_lost_first(press) || (press.is_touch && has_gone(press));
  }
  // A button is told of a press by one of these, never by both.
  const is_for_other = event.type === (is_second(press) ? 'click' : 'dblclick');
  const is_dropped = press.is_nobodys || is_for_other;
  if (is_dropped) event.stopPropagation();
  // Nor may a button take the keys from where its first press has led them.
  const is_on_button = event.type === 'mousedown' && (event.target as Element).closest('button');
  if (is_dropped || (is_second(press) && is_on_button)) event.preventDefault();
}

/** For a button that is pressed as often as its step is wanted: back in history, to a larger view, or a note. */
export const on_each_press = (step: () => void) => ({ onClick: step, onDoubleClick: step });

export function install_double_clicks() {
  window.addEventListener('pointerdown', begin_press, { capture: true });
  for (const type of ['mousedown', 'mouseup', 'click', 'dblclick'] as const)
    window.addEventListener(type, pass_on, { capture: true });
}
