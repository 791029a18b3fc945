// Writes the outlines of CanvasKit as short path text.

// biome-ignore-all lint/style/noNonNullAssertion: neighbours in a ring of points are always there
import { createTangent, fitCubic } from 'fit-curve';

type Point = [number, number];
type Contour = { letters: string[]; points: Point[] };
/** How a drawing is scaled, and then moved. */
export type Placement = { scale: number; x: number; y: number };

/** The contours of a path as CanvasKit writes it: absolute M, L, Q, C and Z. */
function readContours(svg: string, { scale, x, y }: Placement): Contour[] {
  return svg
    .split('M')
    .slice(1)
    .map((part) => ({
      letters: [...part.replace(/[^LQC]/g, '')],
      points: [...part.matchAll(/([-\d.e]+)[ ,]+([-\d.e]+)/g)].map((pair): Point => {
        return [Number(pair[1]) * scale + x, Number(pair[2]) * scale + y];
      }),
    }));
}

const POINTS: Record<string, number> = { L: 1, Q: 2, C: 3 };
const SAMPLES = 8;

/** The point of a Bézier curve at `t`, from 0 to 1. */
function pointAt(curve: Point[], t: number): Point {
  if (curve.length === 1) return curve[0]!;
  const between = curve.slice(1).map(([x, y], i): Point => {
    const [fromX, fromY] = curve[i]!;
    return [fromX + (x - fromX) * t, fromY + (y - fromY) * t];
  });
  return pointAt(between, t);
}

/** CanvasKit makes a round end of many short curves. Here as few as possible lead from one corner to the next. */
function joinCurves({ letters, points }: Contour, tolerance: number): Contour {
  const joined: Contour = { letters: [], points: points.slice(0, 1) };
  const add = (letter: string, step: Point[]) => {
    joined.letters.push(letter);
    joined.points.push(...step);
  };
  let samples: Point[] = [];
  let [start, end]: [Point, Point] = [
    [0, 0],
    [0, 0],
  ];
  const finish = () => {
    const curves = samples.length ? fitCubic(samples, start, end, tolerance ** 2) : [];
    for (const [, ...curve] of curves) add('C', curve);
    samples = [];
  };
  let next = 1;
  for (const letter of letters) {
    const curve = points.slice(next - 1, next + POINTS[letter]!);
    next += POINTS[letter]!;
    if (letter === 'L') {
      finish();
      add('L', curve.slice(1));
      continue;
    }
    const direction = createTangent(curve[1]!, curve[0]!);
    const isSmooth = direction[0] * end[0] + direction[1] * end[1] < -0.99;
    if (!isSmooth) finish();
    if (!samples.length) [samples, start] = [[curve[0]!], direction];
    for (let i = 1; i <= SAMPLES; i++) samples.push(pointAt(curve, i / SAMPLES));
    end = createTangent(curve.at(-2)!, curve.at(-1)!);
  }
  finish();
  return joined;
}

/** Whether a point lies in the polygon of a contour's points (near enough: the curves are short). */
function contains({ points }: Contour, [x, y]: Point): boolean {
  let inside = false;
  points.forEach(([ax, ay], i) => {
    const [bx, by] = points.at(i - 1)!;
    if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) inside = !inside;
  });
  return inside;
}

const isClockwise = ({ points }: Contour) =>
  points.reduce((sum, [x, y], i) => sum + x * points.at(i - 1)![1] - y * points.at(i - 1)![0], 0) < 0;

/** Path text in which holes run against their surroundings, so that it needs no fill rule. */
export function writePath(svg: string, placement: Placement, size: number): string {
  const digits = size > 200 ? 0 : 2;
  const contours = readContours(svg, placement).filter(({ letters }) => letters.length > 1);
  const text = (n: number) => String(Number(n.toFixed(digits)));
  return contours
    .map((contour) => {
      const around = contours.filter((other) => {
        const hits = contour.points.filter((point) => contains(other, point)).length;
        return other !== contour && hits > contour.points.length / 2;
      });
      const turn = isClockwise(contour) !== (around.length % 2 === 0);
      const { letters, points: exact } = joinCurves(
        turn ? { letters: contour.letters.toReversed(), points: contour.points.toReversed() } : contour,
        size / 1000,
      );
      const points = exact.map(([x, y]): Point => [Number(x.toFixed(digits)), Number(y.toFixed(digits))]);
      let [x, y] = points[0]!;
      let next = 1;
      const steps = letters.map((letter) => {
        const step = points.slice(next, next + POINTS[letter]!);
        next += step.length;
        const numbers = step.flatMap((point) => [text(point[0] - x), text(point[1] - y)]);
        [x, y] = step.at(-1)!;
        return letter.toLowerCase() + numbers.join(' ').replaceAll(' -', '-');
      });
      return `M${points[0]!.map(text).join(' ')}${steps.join('')}z`;
    })
    .join('');
}
