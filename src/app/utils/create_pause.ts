import { sleep } from './sleep.ts';

/** Ms of work that nobody minds behind a loader. To draw in between would make an ordinary project open later. */
const LONG = 300;

/** Awaited between the parts of long work. */
export type Pause = () => Promise<void>;

/** Lets the page take its turn when it has waited long for one. The pause rejects once the signal aborts. */
export function create_pause(signal?: AbortSignal): Pause {
  let began = performance.now();
  return async () => {
    if (performance.now() - began >= LONG) {
      await sleep();
      began = performance.now();
    }
    signal?.throwIfAborted();
  };
}
