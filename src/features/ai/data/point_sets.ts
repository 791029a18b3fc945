/** The four built-in distributions of blue (class 0) and red (class 1) points. They are the same at every start. */
import { clamp } from '#app/utils/numbers.ts';
import type { Sample } from '../network/trainer.ts';

type Point = [x: number, y: number];

const GOLDEN_ANGLE = Math.PI * (3 - Math.sqrt(5));

const samples = (points: Point[], class_of: (point: Point, index: number) => boolean): Sample[] =>
  points.map((input, index) => ({ input, class_index: Number(class_of(input, index)) }));

const times = <T>(length: number, make: (index: number) => T) => Array.from({ length }, (_, index) => make(index));

/** From -1 to 1; looks random. */
const jitter = (index: number) => Math.sin(index * index * 12.9898);

/** The nearest point of the grid of twentieths within the box between two corners. */
const snap = ([x, y]: Point, [left, bottom]: Point, [right, top]: Point): Point => [
  clamp(Math.round(x * 20) / 20, left, right),
  clamp(Math.round(y * 20) / 20, bottom, top),
];

// biome-ignore format: a row for each of the four clouds
const clouds: Point[] = [
  [6.15, 23.05], [10.55, 21.95], [15.2, 22.4], [19.3, 20.85], [7.9, 19.1], [12.65, 18.7], [17.05, 17.9], [5.15, 15.6], [10.2, 14.1], [20.95, 15.3],
  [6.6, 11.6], [12.3, 10.75], [18.4, 11.05], [8.45, 8.2], [14.7, 7.65], [20.1, 6.9], [5.8, 5.35], [11.9, 5.5], [18.75, 3.8], [10.05, 2.85], [15.55, 2.55],
  [28.2, 10.9], [34.45, 11.3], [41.1, 10.15], [26.6, 6.7], [31.85, 7.45], [37.6, 6.95], [45.05, 6.2], [30.1, 3.25], [39.9, 3.4],
  [27.75, 22.1], [33.2, 22.7], [39.45, 21.8], [44.3, 20.55], [29.6, 18.4], [35.5, 19.05], [41.75, 17.5], [27.1, 14.85], [32.9, 15.2], [38.3, 15.75],
];

function round_points(): Point[] {
  const around = (index: number, radius: number): Point => [
    22.9 + radius * Math.cos(index * GOLDEN_ANGLE),
    13.9 + radius * Math.sin(index * GOLDEN_ANGLE),
  ];
  const disc = times(49, (index) => around(index, 6 * Math.sqrt((index + 0.5) / 49)));
  const ring = times(65, (index) => {
    // The box is lower than the ring is wide, so the ring is thinner at its top and bottom.
    const height = Math.sin(index * GOLDEN_ANGLE);
    const outer = Math.min(14.2, (height > 0 ? 9.4 : 12.4) / Math.abs(height));
    return around(index, 8.8 + ((outer - 8.8) * (1 + jitter(index))) / 2);
  });
  const inner = [...disc, ...ring].map((point) => snap(point, [10, 1.5], [36.95, 23.15]));
  // So that the ring reaches all sides of its box.
  inner.splice(49, 4, [36.95, 12.7], [10, 18.4], [21.6, 1.5], [25.8, 23.15]);
  return [[20.45, 14.75], ...inner, [35.55, 20.25]];
}

function spiral_samples(): Sample[] {
  const arm = (count: number, start_angle: number) =>
    times(count, (index) => {
      const way = (index / (count - 1)) ** 0.8;
      const angle = start_angle + 2 * Math.PI * way;
      const radius = 2 + 16.8 * way + 0.6 * jitter(index + count);
      return snap(
        [23.2 + radius * Math.cos(angle), 12.6 + (Math.sin(angle) > 0 ? 0.78 : 0.86) * radius * Math.sin(angle)],
        [4.65, 0.45],
        [41.2, 23.8],
      );
    });
  const blue = samples([[25.1, 13.15], [25.55, 14.7], ...arm(59, 0.2).slice(2, -1), [40.85, 15.65]], () => false);
  const red = samples(arm(65, 0.2 + Math.PI), () => true);
  return [...blue.slice(0, 43), ...red.slice(0, 48), ...blue.slice(43, 56), ...red.slice(48), ...blue.slice(56)];
}

export const point_sets = {
  up_down: samples(
    clouds.toSorted((a, b) => a[1] - b[1]),
    ([, y]) => y > 13,
  ),
  left_right: samples(clouds, ([x]) => x > 24),
  round: samples(round_points(), (_, index) => index >= 50),
  spiral: spiral_samples(),
};
