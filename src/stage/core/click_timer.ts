/** A press that ends within this time (ms) is a click. */
const CLICK_TIME = 1000;

/** Tells clicks from longer presses, and from releases whose press was elsewhere. */
export class ClickTimer {
  private press_time = Number.NEGATIVE_INFINITY;

  press() {
    this.press_time = performance.now();
  }

  /** True for a click. */
  release() {
    const is_click = performance.now() - this.press_time < CLICK_TIME;
    this.press_time = Number.NEGATIVE_INFINITY;
    return is_click;
  }
}
