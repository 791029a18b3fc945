import type { XY } from './grid_boundaries.ts';
import { paper } from './paper_scope.ts';

/** Curve fitting is quadratic at worst: it gets this many points at a time. */
const FIT_RUN = 160;
/** Squared, in drawing units. */
const FIT_ERROR = 0.02;

export const joinPaths = (paths: paper.Path[]): paper.PathItem =>
  paths.length === 1 && paths[0] ? paths[0] : new paper.CompoundPath({ children: paths });

export const polygon = (corners: XY[]) => new paper.Path({ segments: corners, closed: true });

/** Curves through a closed contour whose points lie about `spacing` apart. */
export function fitContour(contour: XY[], spacing: number): paper.Path {
  const points = thinOut(contour, spacing);
  if (points.length < 6) return polygon(contour);
  const segments: paper.Segment[] = [];
  const runLength = Math.ceil(points.length / Math.max(2, Math.ceil(points.length / FIT_RUN)));
  const loop = [...points, ...points.slice(0, 1)];
  let handleIn = new paper.Point(0, 0);
  for (let start = 0; start < points.length; start += runLength) {
    const run = new paper.Path({ segments: loop.slice(start, start + runLength + 1) });
    run.simplify(FIT_ERROR);
    run.firstSegment.handleIn = handleIn;
    handleIn = run.lastSegment.handleIn;
    segments.push(...run.removeSegments().slice(0, -1));
  }
  const path = new paper.Path({ segments, closed: true });
  path.firstSegment.handleIn = handleIn;
  return path;
}

/** Drops points that crowd their neighbour, and most of those on a straight stretch. */
function thinOut(contour: XY[], spacing: number) {
  const kept = contour.slice(0, 1);
  contour.forEach((point, index) => {
    const last = kept.at(-1) ?? point;
    const next = contour[index + 2] ?? contour[0] ?? point;
    const [x, y] = [point.x - last.x, point.y - last.y];
    const distance = Math.hypot(x, y);
    const bend = Math.abs(x * (next.y - last.y) - y * (next.x - last.x)) / distance;
    if (distance > spacing / 2 && (distance > 1 + spacing * 1.5 || bend > 0.08)) kept.push(point);
  });
  return kept;
}
