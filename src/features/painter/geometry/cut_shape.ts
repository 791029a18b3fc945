/**
 * What the eraser leaves of a shape with a fill and an outline is a group: the surface, and above it the rest of the
 * outline, which does not run along the cut. To the user and to the tools it is one shape.
 */
import { paper } from './paper_scope.ts';

export const isCutShape = (item: paper.Item): item is paper.Group => item.data.isCutShape === true;

/** Its surface, and its lines if they have a style of their own. */
export function partsOf(shape: paper.PathItem | paper.Group): paper.PathItem[] {
  if (shape instanceof paper.Group) return shape.children as paper.PathItem[];
  if (!shape.fillColor || !shape.hasStroke()) return [shape];
  return [shape.clone().set({ strokeColor: null }), shape.clone().set({ fillColor: null })];
}

function nearestTo(line: paper.Path, surfaces: paper.PathItem[]) {
  const middle = line.getPointAt(line.length / 2);
  const distances = surfaces.map((surface) => surface.getNearestPoint(middle).getDistance(middle));
  return surfaces[distances.indexOf(Math.min(...distances))];
}

/** Each surface with the lines that lie along it. */
export function joinParts(surfaces: paper.PathItem[], lines: paper.Path[], data: object): paper.Item[] {
  if (!surfaces.length) return lines;
  const places = lines.map((line) => nearestTo(line, surfaces));
  return surfaces.map((surface) => {
    const own = lines.filter((_, index) => places[index] === surface);
    return own.length ? createCutShape([surface, ...own], data) : surface;
  });
}

export const createCutShape = (children: paper.Item[], data: object) =>
  new paper.Group({ children, data: { ...data, isCutShape: true } });

/** The surface as a path that has the outline all around. */
export function wholePath({ children }: paper.Group) {
  const [surface, line] = children as [paper.PathItem, paper.PathItem];
  const path = surface.clone();
  path.style = line.style;
  path.fillColor = surface.fillColor;
  return path;
}

const isPart = ({ parent }: paper.Item) => parent !== null && isCutShape(parent);

/** Whether a fill is meant for it, be it a part or an item of its own. */
export const takesFill = (item: paper.Item) => !isPart(item) || item.index === 0;

export const takesStroke = (item: paper.Item) => !isPart(item) || item.index > 0;
