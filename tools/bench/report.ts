export const median = (values: number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;

/** Prints a figure beside its bar; one above it fails the benchmark. */
export function tell(what: string, value: number, bar: number, unit: string) {
  const is_met = value <= bar;
  console.log(
    `${is_met ? 'ok    ' : 'SLOW  '}${what.padEnd(42)}${value.toFixed(1).padStart(8)} ${unit} (at most ${bar})`,
  );
  if (!is_met) process.exitCode = 1;
}
