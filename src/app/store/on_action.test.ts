import { expect, test, vi } from 'vitest';
import { create_action } from './actions.ts';
import { app_store } from './app_store.ts';
import { on_action } from './on_action.ts';

test('a function that fails at one action is there for the next, and the others go on', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const work = create_action<number>('test/work');
  const seen: [string, number][] = [];
  on_action(work, (n) => {
    seen.push(['throws', n]);
    throw new Error('at once');
  });
  on_action(work, async (n) => {
    seen.push(['rejects', n]);
    throw new Error('later');
  });
  app_store.dispatch(work(1));
  app_store.dispatch(work(2));
  expect(seen).toEqual([
    ['throws', 1],
    ['rejects', 1],
    ['throws', 2],
    ['rejects', 2],
  ]);
  await vi.waitFor(() => expect(log).toHaveBeenCalledTimes(4));
  log.mockRestore();
});

test('work that a later action has replaced can tell', () => {
  const search = create_action<string>('test/search');
  const signals: AbortSignal[] = [];
  on_action(search, (_, signal) => void signals.push(signal));
  app_store.dispatch(search('c'));
  app_store.dispatch(search('cat'));
  expect(signals.map(({ aborted }) => aborted)).toEqual([true, false]);
});
