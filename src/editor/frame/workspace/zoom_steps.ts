import { base_scale } from '#blocks/engine/workspace/scales.ts';

/** Seen from the scale at which the workspace opens. */
const STEPS = [0.5, 0.75, 1, 1.25, 1.5, 1.75, 2];
/** Scales are products of fractions: equal ones differ in the last digits. */
const NOTHING = 1e-6;

/** The next larger (1) or smaller (-1) step; at the last one, the scale itself. */
export function next_scale(scale: number, direction: 1 | -1): number {
  const now = scale / base_scale;
  const further = STEPS.filter((step) => (step - now) * direction > NOTHING);
  const next = direction > 0 ? further[0] : further.at(-1);
  return next === undefined ? scale : next * base_scale;
}
