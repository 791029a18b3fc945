export const is_finite = (value: unknown): value is number => Number.isFinite(value);

export const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max);

/** Of two equally near values the earlier one. */
export function nearest_value(target: number, values: number[]) {
  return values.reduce((best, value) => (Math.abs(value - target) < Math.abs(best - target) ? value : best));
}
