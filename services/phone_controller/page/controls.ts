/** The pad's joystick, buttons and swipe area. Each follows one finger, so that two thumbs work at once. */

type Point = { x: number; y: number };
type Gesture = { move?(to: Point): void; end(at: Point, is_cancelled: boolean): void };

/** In pixels; a shorter move is a tap. */
const SWIPE_DISTANCE = 30;
/** What the joystick reports at its rim. */
const ROCKER_RANGE = 100;

function follow_finger(element: HTMLElement, begin: (at: Point) => Gesture) {
  element.addEventListener('pointerdown', (down) => {
    if (element.classList.contains('held')) return;
    element.classList.add('held');
    element.setPointerCapture(down.pointerId);
    const gesture = begin(down);
    const listeners = new AbortController();
    const on = (type: 'pointermove' | 'pointerup' | 'pointercancel', listener: (event: PointerEvent) => void) =>
      element.addEventListener(type, (event) => event.pointerId === down.pointerId && listener(event), {
        signal: listeners.signal,
      });
    const end = (event: PointerEvent) => {
      listeners.abort();
      element.classList.remove('held');
      gesture.end(event, event.type === 'pointercancel');
    };
    on('pointermove', (event) => gesture.move?.(event));
    on('pointerup', end);
    on('pointercancel', end);
  });
}

/** Gives the joystick's position, which stays current: right and up are positive, as on the stage. */
export function watch_rocker(base: HTMLElement, knob: HTMLElement, on_change: () => void): Point {
  const position = { x: 0, y: 0 };
  const reach = () => (base.clientWidth - knob.clientWidth / 2) / 2;
  function set(x: number, y: number) {
    Object.assign(position, { x: Math.round(x * ROCKER_RANGE), y: Math.round(-y * ROCKER_RANGE) });
    knob.style.translate = `${x * reach()}px ${y * reach()}px`;
    on_change();
  }
  function move(finger: Point) {
    const { left, top, width, height } = base.getBoundingClientRect();
    const [x, y] = [finger.x - left - width / 2, finger.y - top - height / 2];
    const length = Math.max(reach(), Math.hypot(x, y));
    set(x / length, y / length);
  }
  follow_finger(base, (at) => {
    move(at);
    return { move, end: () => set(0, 0) };
  });
  return position;
}

/** A click is a press that ends on the button. */
export function watch_button(button: HTMLElement, report: (event: 'down' | 'up' | 'click') => void) {
  follow_finger(button, () => {
    report('down');
    return {
      end({ x, y }, is_cancelled) {
        report('up');
        if (!is_cancelled && document.elementFromPoint(x, y) === button) report('click');
      },
    };
  });
}

export function watch_swipes(area: HTMLElement, report: (direction: string) => void) {
  follow_finger(area, (from) => ({
    end(to, is_cancelled) {
      const [x, y] = [to.x - from.x, to.y - from.y];
      if (is_cancelled || Math.hypot(x, y) < SWIPE_DISTANCE) return;
      if (Math.abs(x) > Math.abs(y)) report(x > 0 ? 'right' : 'left');
      else report(y > 0 ? 'down' : 'up');
    },
  }));
}
