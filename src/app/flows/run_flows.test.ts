import { take } from 'typed-redux-saga';
import { afterEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { run_flows } from './run_flows.ts';

afterEach(() => vi.useRealTimers());

test('a flow that fails at an action is there for the next one; one that fails at its start lets the page go on', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const seen: unknown[] = [];
  let starts = 0;
  run_flows([
    function* fails_at_once() {
      starts++;
      yield* [];
      throw new Error('at once');
    },
    function* fails_at_actions() {
      seen.push(yield* take<{ type: string; n: number }>('test/work'));
      throw new Error('at an action');
    },
  ]);
  await vi.advanceTimersByTimeAsync(1000);
  expect(starts).toBeGreaterThan(3);
  expect(starts).toBeLessThan(10);
  app_store.dispatch({ type: 'test/work', n: 1 } as never);
  app_store.dispatch({ type: 'test/work', n: 2 } as never);
  expect(seen).toHaveLength(2);
});
