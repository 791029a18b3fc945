import { expect, test } from 'vitest';
import { phone_actions } from './phone_hats.ts';

test('each button has a state of its own, but not each name that a phone makes up', () => {
  const states = (buttons: unknown[]) =>
    new Set(buttons.map((value) => phone_actions.func_btn_down({ device: 'mobile_1', value }).sub_type)).size;
  expect(states(['A', 'B', 'X', 'Y'])).toBe(4);
  expect(states(['A', 'a'])).toBe(1);
  expect(states(['A1', 'A2', { toString: 1 }, undefined])).toBe(1);
});
