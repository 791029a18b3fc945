import { afterAll, beforeAll, vi } from 'vitest';

/** In this test file, time jumps to the next timer whenever nothing else is left to do. */
export function use_quick_clock() {
  beforeAll(() => void vi.useFakeTimers().setTimerTickMode('nextTimerAsync'));
  afterAll(() => void vi.useRealTimers());
}
