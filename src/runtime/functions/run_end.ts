import type { EventBus } from '#vorn';

type RunEvents = Pick<EventBus, 'runtime_manager'>;

/** A run ends by a stop or by a restart. */
export function on_run_end({ runtime_manager: { stop, restart } }: RunEvents, handler: () => void) {
  stop.immediate.sub(handler);
  restart.immediate.sub(handler);
}

/** Gives callbacks that do nothing once the run in which they were made is over. */
export function create_run_guard(events: RunEvents) {
  let run = Symbol('run');
  on_run_end(events, () => {
    run = Symbol('run');
  });
  return <Args extends unknown[]>(callback: (...args: Args) => void) => {
    const own_run = run;
    return (...args: Args) => {
      if (run === own_run) callback(...args);
    };
  };
}
