import { joinPaths } from './outlines.ts';
import { paper } from './paper_scope.ts';

/** What has a fill and a stroke, and takes part in boolean operations. */
export type VectorItem = paper.PathItem | paper.Shape;

export const isVectorItem = (item: paper.Item): item is VectorItem =>
  item instanceof paper.Path || item instanceof paper.CompoundPath || item instanceof paper.Shape;

export const asPath = (item: VectorItem): paper.PathItem => (item instanceof paper.Shape ? item.toPath(false) : item);

export const subpaths = (item: paper.PathItem) =>
  item instanceof paper.Path ? [item] : (item.children as paper.Path[]);

const hasPointInside = (item: paper.PathItem, other: paper.PathItem) =>
  subpaths(item).some(({ firstSegment }) => firstSegment && other.contains(firstSegment.point));

/** Their outlines cross, or one lies inside the other. */
export function itemsTouch(a: VectorItem, b: VectorItem) {
  if (!a.bounds.intersects(b.bounds, 1e-6)) return false;
  const [first, second] = [asPath(a), asPath(b)];
  return hasPointInside(first, second) || hasPointInside(second, first) || first.intersects(second);
}

/** Sorts items into sets that are connected by overlaps. Sets and members keep the items' order. */
export function groupOverlappingItems<T extends VectorItem>(items: T[]): T[][] {
  const left = new Set(items);
  const groups: T[][] = [];
  for (const first of left) {
    const group = new Set([first]);
    left.delete(first);
    for (const member of group) {
      for (const other of left) {
        if (!itemsTouch(member, other)) continue;
        group.add(other);
        left.delete(other);
      }
    }
    groups.push(items.filter((item) => group.has(item)));
  }
  return groups;
}

/** Smaller pieces are crumbs of a boolean operation that nobody could see or pick. */
const MIN_AREA = 0.05;

/** The separate pieces of a boolean operation's result, each with its own holes and the result's style. */
export function splitCompoundPath(result: paper.PathItem): paper.PathItem[] {
  const paths = subpaths(result)
    .filter((path) => Math.abs(path.area) > MIN_AREA)
    .sort((a, b) => Math.abs(b.area) - Math.abs(a.area));
  const outlines = paths.filter((path) => path.clockwise === paths[0]?.clockwise);
  const pieces = new Map(outlines.map((outline) => [outline, [outline]]));
  for (const hole of paths.filter((path) => !pieces.has(path))) {
    const point = hole.interiorPoint;
    const around = outlines.findLast((path) => Math.abs(path.area) > Math.abs(hole.area) && path.contains(point));
    if (around) pieces.get(around)?.push(hole);
  }
  return [...pieces.values()].map((parts) => {
    const piece = joinPaths(parts.map((path) => path.clone()));
    piece.copyAttributes(result, true);
    return piece;
  });
}

/** Degrees. */
const TURNS = [0, 17, 71, 133, 211];
/** By which the areas of two equal results may differ. */
const ROUNDING = 0.5;

/**
 * The part of a path inside or outside of an area. Where outlines nearly touch or run level, the library's result is
 * sometimes plainly wrong, but seldom when both are turned: the first result that comes twice is taken.
 */
export function cutPath(path: paper.PathItem, area: paper.PathItem, part: 'inside' | 'outside'): paper.PathItem {
  const { center } = path.bounds;
  const areaOf = (result: paper.PathItem) => Math.abs((result as paper.Path).area);
  const results: paper.PathItem[] = [];
  for (const angle of TURNS) {
    const [whole, cutter] = angle ? [path.clone(), area.clone()] : [path, area];
    if (angle) for (const item of [whole, cutter]) item.rotate(angle, center);
    const options = { insert: false };
    const result = part === 'inside' ? whole.intersect(cutter, options) : whole.subtract(cutter, options);
    if (angle) result.rotate(-angle, center);
    const same = results.find((earlier) => Math.abs(areaOf(earlier) - areaOf(result)) < ROUNDING);
    if (same) return same;
    results.push(result);
  }
  return results[0] ?? path;
}

/** What is left of an item without an area. A line without a fill is cut, not closed around the gap. */
export function subtractArea(item: VectorItem, area: paper.PathItem): paper.PathItem[] {
  const path = asPath(item);
  if (item.fillColor) return splitCompoundPath(cutPath(path, area, 'outside'));
  return subpaths(path).flatMap((line) =>
    subpaths(line.subtract(area, { insert: false, trace: false }))
      .filter((piece) => piece.length > 0 && !area.contains(piece.getPointAt(piece.length / 2)))
      .map((piece) => {
        const rest = piece.clone();
        rest.copyAttributes(path, true);
        return rest;
      }),
  );
}
