/** Calls back once per animation frame, from a start until a stop, which may also come from within the call. */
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
    const step = () => {
      try {
        update();
      } finally {
        if (current_run === run) next_frame = requestAnimationFrame(step);
      }
    };
    step();
  }

  return { start, stop };
}
