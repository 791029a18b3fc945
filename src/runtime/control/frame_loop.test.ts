import { expect, test } from 'vitest';
import { create_pacer } from './frame_loop.ts';

const SECONDS = 60;

/** The steps of a minute on a screen of this rate, whose frames come up to `jitter` ms early or late. */
function steps_in_a_minute(rate: number, jitter = 0) {
  const is_due = create_pacer();
  const frames = Array.from({ length: rate * SECONDS }, (_, i) => (i * 1000) / rate + Math.sin(i * i) * jitter);
  return frames.filter((time) => is_due(time)).length;
}

test.each([
  [60, 0],
  [60, 2],
  [59.9, 2],
  [60.2, 2],
  [50, 2],
  [30, 5],
])('a program steps in every frame of a %d Hz screen with %d ms of jitter', (rate, jitter) => {
  expect(steps_in_a_minute(rate, jitter)).toBe(Math.floor(rate * SECONDS));
});

test.each([75, 90, 120, 144, 165, 240])('on a %d Hz screen a program runs as fast as on one of 60 Hz', (rate) => {
  expect(steps_in_a_minute(rate, 0.5) / SECONDS).toBeCloseTo(60, 0);
});

test('on a 120 Hz screen the steps stay even', () => {
  const is_due = create_pacer();
  const steps = Array.from({ length: 1000 }, (_, i) => is_due((i * 1000) / 120 + Math.sin(i * i)));
  expect(steps).toEqual(steps.map((_, i) => i % 2 === 0));
});

test('a long frame is not caught up on', () => {
  const is_due = create_pacer();
  const frames = Array.from({ length: 144 }, (_, i) => (i * 1000) / 144);
  const steps = [0, ...frames.map((time) => 5000 + time)].filter((time) => is_due(time));
  expect(steps.length).toBeLessThan(65);
});
