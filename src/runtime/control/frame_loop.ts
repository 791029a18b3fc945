const STEP_TIME = 1000 / 60;
/** The share of a step's time by which a frame may come early and still take its step. */
const EARLY = 0.25;
/** How far an early step pulls the next ones with it, so that a 60 Hz screen that runs a little fast loses no frame. */
const PULL = 0.05;

/**
 * Tells which animation frames take a step: every one at up to 60 frames a second, and 60 a second on a faster screen.
 * Takes the times of the frames in milliseconds.
 */
export function create_pacer() {
  let due: number | undefined;
  return (now: number): boolean => {
    due ??= now;
    const early = Math.max(due - now, 0);
    if (early > STEP_TIME * EARLY) return false;
    // After a long frame nothing is caught up on.
    due = Math.max(due + STEP_TIME - early * PULL, now);
    return true;
  };
}

/** Calls back 60 times a second at most, from a start until a stop, which may also come from within the call. */
export function create_frame_loop(update: () => void) {
  let next_frame = 0;
  let current_run: symbol | undefined;

  function stop() {
    cancelAnimationFrame(next_frame);
    current_run = undefined;
  }

  /** The first call comes at once. */
  function start() {
    stop();
    const run = Symbol('frames of one run');
    current_run = run;
    const is_due = create_pacer();
    const step = () => {
      try {
        update();
      } finally {
        if (current_run === run) next_frame = requestAnimationFrame(on_frame);
      }
    };
    const on_frame = (now: number) => {
      if (is_due(now)) step();
      else next_frame = requestAnimationFrame(on_frame);
    };
    step();
  }

  return { start, stop };
}
