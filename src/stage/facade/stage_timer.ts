const TICK = 16;

const rounded = (seconds: number) => Math.round(seconds * 100) / 100;

/** The timer of the running program: the timer blocks drive it. */
export class StageTimer {
  private elapsed = 0;
  private interval_id?: ReturnType<typeof setInterval>;

  /** Counts on from where it stopped, and tells the seconds with two decimals. */
  start(on_tick: (time: string) => void) {
    this.stop();
    const start = performance.now() - this.elapsed * 1000;
    this.interval_id = setInterval(() => {
      this.elapsed = (performance.now() - start) / 1000;
      on_tick(this.elapsed.toFixed(2));
    }, TICK);
  }

  stop() {
    clearInterval(this.interval_id);
  }

  reset() {
    this.stop();
    this.elapsed = 0;
  }

  /** In seconds. */
  get_time() {
    return rounded(this.elapsed);
  }
}

/** The one timer of the page. */
export const stage_timer = new StageTimer();
