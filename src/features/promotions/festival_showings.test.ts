// @vitest-environment page
import { afterEach, expect, test, vi } from 'vitest';
import { count_festival_shown, should_show_festival } from './festival_showings.ts';

afterEach(() => vi.useRealTimers());

test('the festival shows twice before its end, and leaves nothing behind after it', () => {
  vi.setSystemTime(new Date(2020, 11, 31, 23));
  localStorage.setItem('festival', '2019-1-1-twice');
  const showings = [1, 2, 3].map(() => {
    const is_shown = should_show_festival();
    count_festival_shown();
    return is_shown;
  });
  expect(showings).toEqual([true, true, false]);
  vi.setSystemTime(new Date(2021, 0, 1, 1));
  expect([should_show_festival(), localStorage.getItem('festival')]).toEqual([false, null]);
});
