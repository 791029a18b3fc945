import { round2 } from '#app/utils/numbers.ts';

const TICK = 16;

/** The timer of the running program: the timer blocks drive it. */
export class StageTimer {
  /** Milliseconds counted before the last start. */
  private counted = 0;
  /** Nothing while the timer stands. */
  private started_at: number | undefined;
  private interval_id?: ReturnType<typeof setInterval>;

  /** Counts on from where it stopped, and tells the seconds with two decimals. */
  start(on_tick: (time: string) => void) {
    this.stop();
    this.started_at = performance.now();
    this.interval_id = setInterval(() => on_tick(this.get_time().toFixed(2)), TICK);
  }

  stop() {
    clearInterval(this.interval_id);
    this.counted = this.get_milliseconds();
    this.started_at = undefined;
  }

  reset() {
    this.stop();
    this.counted = 0;
  }

  /** In seconds, by the clock: on a busy machine the ticks come late. */
  get_time() {
    return round2(this.get_milliseconds() / 1000);
  }

  private get_milliseconds() {
    return this.counted + (this.started_at === undefined ? 0 : performance.now() - this.started_at);
  }
}

/** The one timer of the page. */
export const stage_timer = new StageTimer();
