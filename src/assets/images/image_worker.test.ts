import { afterEach, expect, test, vi } from 'vitest';
import { ask_image_worker } from './image_worker.ts';

let is_online = false;
let started = 0;

class TestWorker {
  onmessage?: (event: { data: unknown }) => void;
  onerror?: (event: { message: string }) => void;
  constructor() {
    started += 1;
  }
  postMessage() {
    if (is_online) queueMicrotask(() => this.onmessage?.({ data: { answer: ['frame'] } }));
    else queueMicrotask(() => this.onerror?.({ message: 'offline' }));
  }
  terminate() {}
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a worker whose code did not load is asked no more for the images at hand, and loads for the next ones', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('Worker', TestWorker);
  const split = () => ask_image_worker('split_gif', { file: new Blob() });
  const results = await Promise.allSettled([split(), split()]);
  expect(results.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(started).toBe(1);
  is_online = true;
  vi.runAllTimers();
  expect(await split()).toEqual(['frame']);
});
