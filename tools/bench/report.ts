import { bars } from './bars.ts';

export const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

/** The mean of the middle half: the browser's clock is too coarse for a median, and pauses do not count. */
export function typical(times: number[]) {
  const middle = times.toSorted((a, b) => a - b).slice(times.length / 4, (times.length * 3) / 4);
  return middle.reduce((sum, time) => sum + time, 0) / middle.length;
}

/** Prints a figure beside its bar; one above it fails the benchmark. The detail tells figures of one bar apart. */
export function tell<Bench extends keyof typeof bars>(
  bench: Bench,
  what: keyof (typeof bars)[Bench] & string,
  value: number,
  detail = '',
) {
  const [most, unit] = bars[bench][what] as [most: number, unit: string];
  const is_met = value <= most;
  const name = detail ? `${what} (${detail})` : what;
  const digits = value < 10 ? 2 : 0;
  console.log(
    `${is_met ? 'ok    ' : 'SLOW  '}${name.padEnd(58)}${value.toFixed(digits).padStart(8)} ${unit} (at most ${most})`,
  );
  if (!is_met) process.exitCode = 1;
}
