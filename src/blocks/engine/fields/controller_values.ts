/** From the place of the hand to a number, and back. */
import { clamp, to_degrees } from '#app/utils/numbers.ts';
import type { Slider } from './inline_controller_tables.ts';

const ANGLE_STEP = 15;

/** Any number of degrees as the dial shows it: above -180, at most 180. */
export function to_dial_angle(value: number): number {
  if (!Number.isFinite(value)) return 180;
  const turned = value % 360;
  return Math.round(turned > 180 ? turned - 360 : turned <= -180 ? turned + 360 : turned);
}

/** Px from the dial's middle; up is 90. */
export function read_dial(x: number, y: number): number {
  const angle = Math.round(to_degrees(-Math.atan2(y, x)) / ANGLE_STEP) * ANGLE_STEP;
  // Adding 0 turns -0 into 0.
  return angle === -180 ? -180 + ANGLE_STEP : angle + 0;
}

export const SLIDER_LENGTH = 140;

type Range = Pick<Slider, 'min_value' | 'max_value'>;

/** `offset`: px from the start of the bar, at scale 1. */
export function read_slider(offset: number, { min_value, max_value }: Range): number {
  const value = (clamp(offset, (min_value / max_value) * SLIDER_LENGTH, SLIDER_LENGTH) / SLIDER_LENGTH) * max_value;
  return max_value <= 1 ? Math.round(value * 10) / 10 : Math.round(value);
}

/** Where the handle of a slider stands for a number. */
export const slider_offset = (value: number, { min_value, max_value }: Range) =>
  (clamp(value, min_value, max_value) / max_value) * SLIDER_LENGTH;
