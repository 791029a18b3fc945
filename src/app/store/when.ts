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
