import { sleep } from '#app/utils/sleep.ts';

/** Ms of work after which the page gets its turn. */
const SLICE = 8;

/** Visits the items without holding up typing and drawing. False when `signal` has ended it early. */
export async function in_slices<T>(items: Iterable<T>, visit: (item: T) => void, signal?: AbortSignal) {
  let began = performance.now();
  for (const item of items) {
    if (performance.now() - began > SLICE) {
      await sleep();
      began = performance.now();
    }
    if (signal?.aborted) return false;
    visit(item);
  }
  return !signal?.aborted;
}
