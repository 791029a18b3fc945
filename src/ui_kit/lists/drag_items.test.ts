// @vitest-environment page
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make_items_draggable } from './drag_items.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['mouse', 100, 0, ['start', 'end false', 'click']],
  ['mouse', 100, 20, ['start', 'end true']],
  ['mouse', 99, 0, ['click']],
  ['mouse', 100, 200, ['start', 'end false']],
  ['touch', 299, 0, ['click']],
  ['touch', 300, 20, ['start', 'end true']],
])('a %s that presses an item for %i ms and then moves %i px: %j', (pointerType, time, distance, expected) => {
  const calls: string[] = [];
  const [list, item] = [document.createElement('ul'), document.createElement('li')];
  list.append(item);
  document.body.replaceChildren(list);
  list.getBoundingClientRect = () => new DOMRect(0, 0, 100, 40);
  item.addEventListener('click', () => calls.push('click'));
  make_items_draggable(list, {
    item: 'li',
    mouse_hold_time: 100,
    on_start: () => calls.push('start'),
    on_move() {},
    on_end: (is_dropped) => calls.push(`end ${is_dropped}`),
  });
  const point = (name: string, clientX: number) =>
    item.dispatchEvent(new PointerEvent(name, { bubbles: true, clientX, pointerType }));
  point('pointerdown', 0);
  vi.advanceTimersByTime(time);
  if (distance) point('pointermove', distance);
  point('pointerup', distance);
  item.click();
  expect(calls).toEqual(expected);
});
