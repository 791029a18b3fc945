import type { Vorn } from '#vorn';

/** Gives callbacks that do nothing once the run in which they were made is over. */
export function create_run_guard(vorn: Vorn) {
  let run = Symbol('run');
  const { stop, restart } = vorn.get_event_bus().runtime_manager;
  for (const event of [stop, restart]) {
    event.immediate.sub(() => {
      run = Symbol('run');
    });
  }
  return <Args extends unknown[]>(callback: (...args: Args) => void) => {
    const own_run = run;
    return (...args: Args) => {
      if (run === own_run) callback(...args);
    };
  };
}
