import { clamp } from '#app/utils/numbers.ts';
import { number_of } from '#vorn';

/** From one range to another, rounded with halves up. */
export const MAP = (value: number, in_min: number, in_max: number, out_min: number, out_max: number) =>
  Math.round(((value - in_min) * (out_max - out_min)) / (in_max - in_min) + out_min);

/** A block's input within a range; what is no number counts as 0. */
export const constrain = (value: unknown, low: number, high: number) => clamp(number_of(value) || 0, low, high);
