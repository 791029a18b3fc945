import { sleep } from '../utils/sleep.ts';
import { app_store } from './app_store.ts';

/** `happens` resolves once the state is so, unless `stop` is called before. */
export function when(is_so: () => boolean) {
  let stop = () => {};
  const happens = new Promise<void>((done) => {
    stop = app_store.subscribe(() => is_so() && done());
    if (is_so()) done();
  });
  return { happens, stop };
}

/** Resolves once the state is so, and is still so after what follows from that: the next step may change it back. */
export async function settles(is_so: () => boolean) {
  while (!is_so()) {
    const { happens, stop } = when(is_so);
    await happens;
    stop();
    await sleep();
  }
}
