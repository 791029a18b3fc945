/** What a number field takes, and what it makes of the rest. */

export type NumberRules = {
  min: number;
  max: number;
  /** Values are rounded to multiples of it; 0 leaves them. */
  precision: number;
  /** "true" wraps a value that leaves the range round to its other end, as angles do. */
  mod: string | null;
  /** Values that are taken although they lie outside the range. */
  exceptions: number[];
};

const wraps = ({ min, max, mod }: NumberRules) => mod === 'true' && Number.isFinite(max - min) && max > min;

/** The nearest number that the rules allow. */
export function constrain(number: number, rules: NumberRules): number {
  const { min, max, precision, exceptions } = rules;
  if (exceptions.includes(number)) return number;
  let kept = number;
  if (!wraps(rules)) {
    kept = Math.min(max, Math.max(min, kept));
  } else if (kept < min || kept > max) {
    // Both ends are one place of the circle, and the upper one names it.
    const span = max - min;
    kept = max - ((((max - kept) % span) + span) % span);
  }
  if (precision > 0) {
    // Rounded again by the digits of the precision, or 0.1 steps would show 0.30000000000000004.
    const digits = Math.min(20, (String(precision).split('.')[1] ?? '').length);
    kept = Number((Math.round(kept / precision) * precision).toFixed(digits));
  }
  return kept;
}

/** The allowed numbers in signs that need no language; empty where any number finds its place. */
export function describe_rules(rules: NumberRules): string {
  const { min, max, precision } = rules;
  if (wraps(rules)) return '';
  const [has_min, has_max] = [Number.isFinite(min), Number.isFinite(max)];
  if (precision > 0) {
    const first = constrain(has_min ? min : 0, rules);
    const steps = [0, 1, 2].map((step) => constrain(first + step * precision, rules));
    return `${has_min ? '' : '… '}${[...new Set(steps)].join(', ')} …${has_max ? ` ${max}` : ''}`;
  }
  if (has_min && has_max) return `${min} – ${max}`;
  return has_min ? `≥ ${min}` : has_max ? `≤ ${max}` : '';
}

const BEGINNING = /^-?(\d*\.?\d*|(\d+\.?\d*|\.\d+)e[-+]?\d*)$/i;
const NUMBER = /^-?(\d+(\.\d+)?|\.\d+)(e[-+]?\d+)?/i;

/** Chinese keyboards type wide digits and signs. The ² of French ones is no 2. */
export const to_usual_width = (text: string) => text.replace(/[！-～]/g, (sign) => sign.normalize('NFKC'));

/** A typed text as the number it may become, wide Chinese signs and decimal commas put right; undefined for no number. */
export function read_typed_number(text: string): string | undefined {
  const plain = to_usual_width(text)
    .replace(/[−–—]+/, '-')
    .replace(/[,。]$/, '.')
    .trim();
  return BEGINNING.test(plain) ? plain : undefined;
}

/** The number in a text that nobody goes on typing: "5." is 5. */
export const finish_number = (text: string): string | undefined => text.trim().match(NUMBER)?.[0];
