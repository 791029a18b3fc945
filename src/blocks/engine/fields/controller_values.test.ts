import { expect, test } from 'vitest';
import { read_dial, read_slider, to_dial_angle } from './controller_values.ts';
import { sliders, sliders_by_choice } from './inline_controller_tables.ts';

test.each([
  ['straight up', 0, -50, 90],
  ['right', 50, 0, 0],
  ['just below the left side', -50, 1, -165],
  ['just above the left side', -50, -1, 180],
  ['a little off 45', 50, -44, 45],
])('the hand at the dial %s gives %s %s -> %s degrees', (_place, x, y, angle) => {
  expect(read_dial(x, y)).toBe(angle);
});

test.each([
  [540, 180],
  [-190, 170],
  [-180, 180],
  [Number.POSITIVE_INFINITY, 180],
])('%s degrees show as %s', (value, angle) => {
  expect(to_dial_angle(value)).toBe(angle);
});

const rate = sliders_by_choice.set_volume_or_rate_2?.sliders.rate;
test.each([
  [rate, -20, 5],
  [rate, 200, 400],
  [sliders.self_set_friction, 50, 0.4],
  [sliders.physics2_set_flexibility, 0, 1],
])('on the slider %o the place %s px is the number %s', (slider, offset, value) => {
  expect(slider && read_slider(offset, slider)).toBe(value);
});
