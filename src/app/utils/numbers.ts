/** Infinite ones too. */
export const is_number = (value: unknown): value is number => typeof value === 'number' && !Number.isNaN(value);

export const is_finite = (value: unknown): value is number => Number.isFinite(value);

export const clamp = (value: number, min: number, max: number) => Math.min(Math.max(value, min), max);

/** Of two that are equally near, the earlier one. */
export const nearest_value = (target: number, [first = Number.NaN, ...others]: number[]) =>
  others.reduce((best, value) => (Math.abs(value - target) < Math.abs(best - target) ? value : best), first);

export const round2 = (value: number) => Math.round(value * 100) / 100;

export const to_radians = (degrees: number) => (degrees * Math.PI) / 180;
export const to_degrees = (radians: number) => (radians * 180) / Math.PI;
