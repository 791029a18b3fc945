import { joinPaths } from './outlines.ts';
import { paper } from './paper_scope.ts';

/** What has a fill and a stroke, and takes part in boolean operations. */
export type VectorItem = paper.PathItem | paper.Shape;

export const isVectorItem = (item: paper.Item): item is VectorItem =>
  item instanceof paper.Path || item instanceof paper.CompoundPath || item instanceof paper.Shape;

export const asPath = (item: VectorItem): paper.PathItem => (item instanceof paper.Shape ? item.toPath(false) : item);

const subpaths = (item: paper.PathItem) => (item instanceof paper.Path ? [item] : (item.children as paper.Path[]));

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

/** What is left of an item without an area. A line without a fill is cut, not closed around the gap. */
export function subtractArea(item: VectorItem, area: paper.PathItem): paper.PathItem[] {
  const path = asPath(item);
  if (item.fillColor) return splitCompoundPath(path.subtract(area, { insert: false }));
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
