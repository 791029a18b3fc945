// @vitest-environment page
import { expect, test } from 'vitest';
import { listen_to_keys } from './keys.ts';

const heard: string[] = [];
listen_to_keys((key, value) => heard.push(`${key} ${value}`));

/** An input method that is on may give each key the code 229. */
test.each([
  ['KeyA', 65, 65, '65'],
  ['KeyA', 229, 65, '65'],
  ['KeyA', 65, 229, '65'],
  ['Digit7', 229, 229, '55'],
  ['Numpad7', 103, 103, '55'],
  ['Space', 229, 32, '32'],
  ['ArrowUp', 229, 38, '38'],
  ['', 65, 65, '65'],
  ['F1', 112, 112, undefined],
  ['ShiftLeft', 229, 16, undefined],
])('programs hear the key %s go down (%d) and come up (%d) as %s', (code, down, up, key) => {
  heard.length = 0;
  document.body.dispatchEvent(new KeyboardEvent('keydown', { code, keyCode: down }));
  document.body.dispatchEvent(new KeyboardEvent('keyup', { code, keyCode: up }));
  expect(heard).toEqual(key ? [`${key} down`, `${key} up`] : []);
});
