import { expect, test, vi } from 'vitest';
import { StageTimer } from './stage_timer.ts';

test('the timer goes by the clock though no tick comes, and counts on from where it stopped', () => {
  vi.useFakeTimers({ toFake: ['performance'] });
  const timer = new StageTimer();
  const steps = [() => timer.start(() => {}), () => timer.stop(), () => timer.start(() => {}), () => timer.reset()];
  const times = steps.map((step) => {
    step();
    vi.advanceTimersByTime(300);
    return timer.get_time();
  });
  expect(times).toEqual([0.3, 0.3, 0.6, 0]);
});
