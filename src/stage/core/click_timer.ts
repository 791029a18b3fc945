import type { FederatedPointerEvent } from 'pixi.js';

type Timed = Pick<FederatedPointerEvent, 'nativeEvent'>;

/** A press that ends within this time (ms) is a click. */
const CLICK_TIME = 1000;

/** When the hand acted. A busy page handles the event later. */
export const time_of = ({ nativeEvent }: Timed) => (nativeEvent as PointerEvent).timeStamp;

/** Tells clicks from longer presses, and from releases whose press was elsewhere. */
export class ClickTimer {
  private press_time = Number.NEGATIVE_INFINITY;

  press(event: Timed) {
    this.press_time = time_of(event);
  }

  /** True for a click. */
  release(event: Timed) {
    const is_click = time_of(event) - this.press_time < CLICK_TIME;
    this.cancel();
    return is_click;
  }

  /** The press has ended elsewhere. */
  cancel() {
    this.press_time = Number.NEGATIVE_INFINITY;
  }
}
