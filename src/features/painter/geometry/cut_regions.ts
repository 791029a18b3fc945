import { splitCompoundPath } from './path_operations.ts';

/** An area that can be cut away, and what is then left of each item: nothing, where it is undefined. */
export type CutRegion = { area: paper.PathItem; rest: (paper.PathItem | undefined)[] };

const unlessEmpty = (path: paper.PathItem) => (splitCompoundPath(path).length ? path : undefined);

/** Two overlapping items offer their common part and the rest of each; other items offer themselves. */
export function cutRegions(targets: (paper.PathItem | undefined)[]): CutRegion[] {
  const [lower, upper] = targets;
  const common = lower && upper && unlessEmpty(lower.intersect(upper, { insert: false }));
  if (!common) {
    return targets.flatMap((area, index) => (area ? { area, rest: targets.with(index, undefined) } : []));
  }
  const remainders = [lower.subtract(upper, { insert: false }), upper.subtract(lower, { insert: false })].map(
    unlessEmpty,
  );
  const commonParts = [common, upper.intersect(lower, { insert: false })];
  return [
    { area: common, rest: remainders },
    ...remainders.flatMap((area, index) => (area ? { area, rest: targets.with(index, commonParts[index]) } : [])),
  ];
}
