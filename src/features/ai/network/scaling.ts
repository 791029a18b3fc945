/** Networks learn from, and are asked with, values within this range. */
export const RANGE_SCALED_DATA = [-5, 5] as const;

/** Per feature, the values that the ends of the scaled range stand for. */
export type Bounds = { max: number[]; min: number[] };

/** The range of each feature, widened by a tenth at both ends and rounded outward. */
export function get_data_boundary(rows: readonly (readonly number[])[], dimension: number): Bounds {
  const ranges = Array.from({ length: dimension }, (_, feature) => {
    const values = rows.map((row) => row[feature] ?? 0);
    const high = values.reduce((a, b) => Math.max(a, b), -Infinity);
    const low = values.reduce((a, b) => Math.min(a, b), Infinity);
    const margin = rows.length > 0 ? (high - low) / 10 : 0;
    return { max: Math.ceil(high + margin), min: Math.floor(low - margin) };
  });
  return { max: ranges.map(({ max }) => max), min: ranges.map(({ min }) => min) };
}

/** `without_range` gives what a value becomes whose feature has no range. */
export function scale_row(row: readonly number[], { max, min }: Bounds, without_range = (_value: number) => 0) {
  const [low, high] = RANGE_SCALED_DATA;
  return row.map((value, feature) => {
    const start = min[feature] ?? 0;
    const span = (max[feature] ?? 0) - start;
    return span > 0 ? ((value - start) / span) * (high - low) + low : without_range(value);
  });
}
