import type { Ticker } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';

/** What can glide. Positions have y down; an angle is in the unit of its object. */
type TweenValues = { x?: number; y?: number; alpha?: number; angle?: number };

type Ease = (part: number) => number;
/** The delay is in seconds. */
type TweenOptions = { ease?: Ease; delay?: number };

type Tween = { target: TweenValues; start: TweenValues; end: TweenValues; begin: number; duration: number; ease: Ease };

/** Quick at first, then ever slower. */
const ease_out: Ease = (part) => 1 - (1 - part) ** 2;

/** Falls, and bounces three times. */
export const ease_bounce: Ease = (part) => {
  const arc = (middle: number, height: number) => 7.5625 * (part - middle / 2.75) ** 2 + height;
  if (part < 1 / 2.75) return arc(0, 0);
  if (part < 2 / 2.75) return arc(1.5, 0.75);
  return part < 2.5 / 2.75 ? arc(2.25, 0.9375) : arc(2.625, 0.984375);
};

const names = ['x', 'y', 'alpha', 'angle'] as const;

/** Objects that glide side by side, as long as the stage draws every frame. */
export class TransitionTimeline {
  private readonly ticker: Ticker;
  private tweens: Tween[] = [];
  private on_complete?: () => void;

  constructor(ticker: Ticker) {
    this.ticker = ticker;
  }

  /** Brings the target from where it is to these values. */
  to(target: TweenValues, seconds: number, end: TweenValues, { ease = ease_out, delay = 0 }: TweenOptions = {}) {
    if (!this.tweens.length) this.ticker.add(this.tick);
    const begin = performance.now() + delay * 1000;
    this.tweens.push({ target, start: values_of(target, end), end, begin, duration: seconds * 1000, ease });
    return this;
  }

  /** Puts the target to these values at once, and brings it back to where it was. */
  from(target: TweenValues, seconds: number, start: TweenValues, options?: TweenOptions) {
    const end = values_of(target, start);
    Object.assign(target, start);
    return this.to(target, seconds, end, options);
  }

  /** Runs once, when the last of them has arrived. */
  set_complete_handler(on_complete: () => void) {
    this.on_complete = on_complete;
  }

  private readonly tick = () => {
    const now = performance.now();
    for (const tween of this.tweens) show(tween, clamp((now - tween.begin) / tween.duration, 0, 1));
    this.tweens = this.tweens.filter(({ begin, duration }) => now < begin + duration);
    if (this.tweens.length) return;
    const { on_complete } = this;
    this.clear();
    on_complete?.();
  };

  /** Leaves everything where it is. */
  clear() {
    this.ticker.remove(this.tick);
    this.tweens = [];
    this.on_complete = undefined;
  }
}

/** What the target has now of those values that the others name. */
function values_of(target: TweenValues, others: TweenValues): TweenValues {
  return Object.fromEntries(names.flatMap((name) => (name in others ? [[name, target[name]]] : [])));
}

function show({ target, start, end, ease }: Tween, part: number) {
  for (const name of names) {
    const [from, to] = [start[name], end[name]];
    if (from !== undefined && to !== undefined) target[name] = from + (to - from) * ease(part);
  }
}
