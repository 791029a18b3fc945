import { afterEach, expect, test, vi } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { queue_doc_task } from './doc_task_queue.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('tasks run in order, one at a time, and a failing or hanging one stops no other', async () => {
  vi.useFakeTimers();
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const steps: string[] = [];
  queue_doc_task(async () => {
    steps.push('first starts');
    await sleep(100);
    steps.push('first ends');
  });
  queue_doc_task(() => {
    throw new Error('no such actor');
  });
  queue_doc_task(() => new Promise(() => steps.push('waits for ever')));
  const last = new Promise<void>((done) => {
    queue_doc_task(() => {
      steps.push('last');
      done();
    });
  });
  expect(steps).toEqual([]);
  await vi.runAllTimersAsync();
  await last;
  expect(steps).toEqual(['first starts', 'first ends', 'waits for ever', 'last']);
  expect(log).toHaveBeenCalledTimes(2);
});
