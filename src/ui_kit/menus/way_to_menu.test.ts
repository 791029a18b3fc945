import { expect, test } from 'vitest';
import { is_on_way, is_on_way_beside } from './way_to_menu.ts';

/** Buttons are 64 px wide and 52 px high; the pointer leaves the first one at its right side. */
const below = { left: 0, right: 200, top: 52, bottom: 300 };
const above = { left: 0, right: 200, top: -300, bottom: 0 };

test.each([
  ['straight at the far corner', below, 30, [190, 51], true],
  ['in an arc that begins flat', below, 30, [75, 30], true],
  ['along the buttons', below, 30, [110, 30], false],
  ['away from the menu', below, 30, [70, 20], false],
  ['past the menu', below, 30, [230, 45], false],
  ['up to a menu above', above, 30, [180, 2], true],
  ['down from a menu above', above, 30, [70, 45], false],
] as const)('a pointer that moves %s', (_way, menu, y, [to_x, to_y], is_meant) => {
  expect(is_on_way(menu, { x: 65, y }, { x: to_x, y: to_y })).toBe(is_meant);
});

/** An item is 36 px high; the pointer leaves the second one, whose submenu stands at its right. */
test.each([
  ['straight at the last entry', [190, 150], true],
  ['straight down', [100, 90], false],
  ['back to the left', [80, 80], false],
])('a pointer that leaves an item %s', (_way, [x = 0, y = 0], is_meant) => {
  const submenu = { left: 200, right: 300, top: 36, bottom: 180 };
  expect(is_on_way_beside(submenu, { x: 100, y: 73 }, { x, y })).toBe(is_meant);
});
