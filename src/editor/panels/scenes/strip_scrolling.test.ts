import { expect, test } from 'vitest';
import { hidden_ends, scroll_target } from './strip_scrolling.ts';

const strip = (scrollLeft: number) => ({ scrollLeft, clientWidth: 300, scrollWidth: 884 });

test.each([
  [0, false, true],
  [100, true, true],
  [580, true, false],
])('scrolled by %d, the strip has more before: %s, after: %s', (left, before, after) => {
  expect(hidden_ends(strip(left))).toEqual({ before, after });
});

test('a strip that fits needs no scrolling', () => {
  expect(hidden_ends({ scrollLeft: 0, clientWidth: 300, scrollWidth: 300 })).toEqual({ before: false, after: false });
});

test.each([
  [0, 1, 186],
  [500, 1, 584],
  [400, -1, 222],
  [100, -1, 0],
] as const)('from %d a click in direction %d leads to %d', (from, direction, to) => {
  expect(scroll_target(strip(from), direction)).toBe(to);
});
