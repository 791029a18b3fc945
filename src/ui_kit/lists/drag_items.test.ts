// @vitest-environment page
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { make_items_draggable } from './drag_items.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ['mouse', 100, [0, 0], ['start', 'end false', 'click']],
  ['mouse', 100, [20, 0], ['start', 'end true']],
  ['mouse', 99, [0, 0], ['click']],
  ['mouse', 100, [200, 0], ['start', 'end false']],
  ['mouse', 100, [0, 300], ['start', 'end true']],
  ['mouse', 100, [0, 500], ['start', 'end false']],
  // The button was let go where nobody could hear.
  ['mouse', 100, [20, 0], ['start', 'end false', 'click'], 0],
  ['touch', 299, [0, 0], ['click']],
  ['touch', 300, [20, 0], ['start', 'end true']],
] as const)('a %s held for %i ms, then moved by %j: %j', (pointerType, time, way, expected, buttons: number = 1) => {
  const calls: string[] = [];
  const [panel, list, item] = [
    document.createElement('section'),
    document.createElement('ul'),
    document.createElement('li'),
  ];
  panel.append(list);
  list.append(item);
  document.body.replaceChildren(panel);
  panel.getBoundingClientRect = () => new DOMRect(0, 0, 100, 400);
  list.getBoundingClientRect = () => new DOMRect(0, 0, 100, 40);
  item.addEventListener('click', () => calls.push('click'));
  make_items_draggable(list, {
    item: 'li',
    mouse_hold_time: 100,
    on_start: () => calls.push('start'),
    on_move() {},
    on_end: (is_dropped) => calls.push(`end ${is_dropped}`),
  });
  const point = (name: string, [clientX, clientY]: readonly [number, number]) =>
    item.dispatchEvent(new PointerEvent(name, { bubbles: true, clientX, clientY, pointerType, buttons }));
  point('pointerdown', [0, 0]);
  vi.advanceTimersByTime(time);
  if (way[0] + way[1] > 0) point('pointermove', way);
  point('pointerup', way);
  item.click();
  expect(calls).toEqual(expected);
});
